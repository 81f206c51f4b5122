/*
 * Lets the user reword the messages to students, by occasion and language. A message is a row of
 * text parts, each followed by a value such as a name or a date; only the parts can be edited, and
 * the values are shown between them as fixed labels. The name of each field set is the key of its
 * message, which is how confirming finds the stored wording to compare with and to replace.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { uncapitalize } from '../../core/text';
import { database } from '../../database/Database';
import { type MessageKey, messagesManager, type Occasion, readParts, writeParts } from '../../managers/MessagesManager';
import { FieldSet, Form, Tab, TabPanel, TextAreaField, TextField, toast } from '../../platform/ui';
import { Screen } from '../../ui/Screen';
import './MessagesEditor.css';

/**
 * The keys under occasions become part of the message keys, so they must stay as the manager knows
 * them; only the titles are free to change.
 */
const tabs: { title: string; icon: string; occasions: Partial<Record<Occasion, string>> }[] = [
  {
    title: 'שיעור',
    icon: 'Steering-Wheel',
    occasions: { NewLesson: 'שיעור חדש', CancelLesson: 'ביטול שיעור', ChangeLesson: 'החלפת מועד שיעור' },
  },
  {
    title: 'טסט',
    icon: 'Graduation-Cap',
    occasions: {
      NewTest: 'טסט חדש',
      CancelTest: 'ביטול טסט',
      ChangeTest: 'החלפת מועד טסט',
      PassedTest: 'הודעה לטסט עבר',
      FailedTest: 'הודעה לטסט נכשל',
    },
  },
  {
    title: 'מבחן פנימי',
    icon: 'Road',
    occasions: {
      NewInternalTest: 'מבחן פנימי חדש',
      CancelInternalTest: 'ביטול מבחן פנימי',
      ChangeInternalTest: 'החלפת מועד מבחן פנימי',
    },
  },
  { title: 'כללי', icon: 'About', occasions: { Debt: 'חוב' } },
];

const languages = { hebrew: 'עברית', arabic: 'ערבית', russian: 'רוסית' } as const;

/** What a message says after each part of its template. */
function insertedAfter(occasion: Occasion): readonly string[] {
  if (occasion === 'Debt') return ['שם התלמיד', 'תאריך', 'סכום', 'שם המורה'];
  if (occasion === 'PassedTest' || occasion === 'FailedTest') return ['שם התלמיד', 'שם המורה'];
  const dates = occasion.startsWith('Change') ? ['מועד(ישן)', 'מועד(חדש)'] : ['מועד'];
  return ['שם התלמיד', ...dates, 'שעה', 'שם המורה', 'נקודת איסוף'];
}

const partsOf = (template: FieldSet) => template.all(TextField);

/** The wording of the messages to students, in three languages. */
export class MessagesEditor extends Screen {
  static override readonly tag: string = 'messages-editor';

  protected override build(): void {
    this.title = 'מסרונים';
    this.confirmButtonVisible = true;
    this.append(
      <TabPanel>
        {tabs.map(({ title, icon, occasions }) => (
          <Tab title={title} icon={icon}>
            <Form>
              {Object.entries(occasions).map(([occasion, name]) => [
                <h2 class="message-occasion">{name}</h2>,
                this.#makeTemplates(occasion as Occasion),
              ])}
            </Form>
          </Tab>
        ))}
      </TabPanel>,
    );
  }

  #makeTemplates(occasion: Occasion): Node[] {
    // The default wording is kept by occasion alone, with a small first letter (newLesson), so all
    // three languages show the same hints.
    const hints = readParts(messagesManager.defaultMessages[uncapitalize(occasion)]);
    return Object.entries(languages).map(([language, title]) => {
      // For example hebrewNewLesson.
      const key = `${language}${occasion}` as MessageKey;
      const parts = readParts(messagesManager.getMessage(key));
      return (
        <FieldSet name={key} title={title}>
          {insertedAfter(occasion).map((inserted, index) => {
            // Parts count from 1, and the name must match what readParts gives, both to fill the
            // field here and to detect a change later.
            const part = `part${index + 1}`;
            return [
              <TextAreaField
                name={part}
                ariaLabel={`לפני ${inserted}`}
                placeholder={hints[part] ?? ''}
                value={parts[part] ?? ''}
              />,
              <div class="message-value">{inserted}</div>,
            ];
          })}
        </FieldSet>
      );
    });
  }

  #isReworded(template: FieldSet): boolean {
    const stored = readParts(messagesManager.getMessage(template.name as MessageKey));
    return partsOf(template).some(({ name, value }) => stored[name] !== value);
  }

  protected override async confirm(): Promise<void> {
    const reworded = this.all(FieldSet).filter((template) => this.#isReworded(template));
    // Without changes the screen stays open and nothing is stored.
    if (!reworded.length) return toast('לא היו שינויים');
    const save = () =>
      database.transaction(async (db) => {
        for (const template of reworded) {
          // Every part is passed on, changed or not, because writeParts gets no names and can tell
          // the parts only by their order.
          const parts = partsOf(template).map(({ value }) => value);
          await messagesManager.setMessage(template.name as MessageKey, writeParts(parts), { db });
        }
      });
    // The screen is left, and the others hear of the change, only when the saving went through.
    if (await this.run(save)) this.complete(new controllerEvents.MessagesChanged());
  }
}
