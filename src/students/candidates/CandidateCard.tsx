/*
 * Draws one candidate for the driving test as a card: name with list position, phone number, then
 * three rows of small figures, each an icon with text. `present` does the work and takes all it
 * shows from the candidate it is given; the card keeps no copy of it. Dates come in seconds and
 * pass through `dateOf`, which handles those that are missing.
 */
import { getFormattedPhoneNumber } from '../../core/text';
import type { TestCandidate } from '../../database/figures/testCandidates';
import { formatDate } from '../../platform/formatDate';
import { type Child, Component } from '../../platform/ui/Component';
import { icon } from '../../platform/ui/icons';
import './CandidateCard.css';

/**
 * Zero or less means there is no such date, and a fixed text stands in for what would otherwise
 * read as a day in 1970.
 */
const dateOf = (seconds: number) => (seconds > 0 ? formatDate(seconds, 'd/m/y') : '(ללא)');

const figure = (picture: string, text: Child) => (
  <span class="candidate-figure">
    {icon(picture)}
    <span>{text}</span>
  </span>
);

/** What a teacher weighs before a student is put up for the driving test. */
export class CandidateCard extends Component {
  static override readonly tag: string = 'candidate-card';

  /** The position in the list counts from 1. */
  present(candidate: TestCandidate, position: number): void {
    const { numOfTest, numOfLessons, numOfInternalTest } = candidate;
    // Replaces all former content, so the same card can be presented again with another candidate.
    // The balance further down sits in a left-to-right `bdi`, which keeps a minus sign in front of
    // its number within the Hebrew text.
    this.replaceChildren(
      <b class="candidate-name">{`${candidate.firstName} ${candidate.lastName} (${position})`}</b>,
      <span class="candidate-phone">{getFormattedPhoneNumber(candidate.phone)}</span>,
      <div class="candidate-figures">
        {figure('Graduation-Cap', `${numOfTest} ${dateOf(candidate.lastTestDate)}`)}
        {figure('Steering-Wheel', `${numOfLessons} ${dateOf(candidate.lastLessonDate)}`)}
        {figure('Road', `${numOfInternalTest} ${dateOf(candidate.lastInternalTestDate)}`)}
      </div>,
      <div class="candidate-figures">
        {figure('calendar', `תאוריה: ${dateOf(candidate.theoryDate)}`)}
        {figure('calendar', `פתיחה: ${dateOf(candidate.creationDate)}`)}
      </div>,
      <div class="candidate-figures">
        {figure('Car', candidate.vehicleDescription)}
        {figure('scales', <bdi dir="ltr">{candidate.balanceWithResevartions}</bdi>)}
      </div>,
    );
  }
}
