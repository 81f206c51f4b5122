/*
 * Runs the one-day screen and owns the CalendarState that its carousel is given. Scheduling
 * events, such as those from the tiles, reach #schedule, which sets schedulingParameters;
 * OneDayBody reads these to decide what a tap on free time does. The cash button ends scheduling
 * and then makes a document. At the start the selection is loaded first, then the carousel and the
 * backup line are added; showing the screen again reloads the selection and then the carousel.
 */
import { calendarEvents } from '../../core/events/calendarEvents';
import { componentEvents } from '../../core/events/componentEvents';
import { controllerEvents } from '../../core/events/controllerEvents';
import { studentsManager } from '../../managers/StudentsManager';
import { create } from '../../platform/ui/Component';
import { toast } from '../../platform/ui/toast';
import { Screen } from '../../ui/Screen';
import { CalendarState } from '../CalendarState';
import { chooseDocument, getUsualDocument, type PendingDocument } from '../documentTypes';
import { createStudentDocument } from '../entryCreation';
import { SchedulingParameters } from '../SchedulingParameters';
import { loadSelection } from '../selection';
import { BackupLine } from './BackupLine';
import { OneDayCarousel } from './OneDayCarousel';
import './OneDayCalendar.css';

/** A second view of the home calendar's days, by the clock. One student can be booked by a tap on each free time. */
export class OneDayCalendar extends Screen {
  static override readonly tag: string = 'calendar-oneday';

  readonly #calendar = new CalendarState({ currentView: 'daily', entryTypeForNewEntries: 'lesson1' });

  /** Schedules a student from now on. Null, or the same one again, ends that. */
  async #schedule(requested: number | null, studentFileId: number | null = null): Promise<void> {
    const scheduled = this.#calendar.values.schedulingParameters?.studentId ?? null;
    // A repeated request works as a switch: with 7 scheduled, 7 again gives null and ends it,
    // while 9 takes its place. The message names the new student, or the former one when
    // scheduling ends. With nobody before or after, there is nothing to do.
    const studentId = requested === scheduled ? null : requested;
    const concerned = studentId ?? scheduled;
    if (!concerned) return;
    const schedulingParameters = studentId
      ? new SchedulingParameters({ studentId, studentFileId, willBeNullSoon: false })
      : null;
    // Set before the name is loaded, so that taps follow the new state at once.
    this.#calendar.set({ schedulingParameters });
    const student = await studentsManager.getStudentNameById(concerned);
    // The screen may be gone by the time the name arrives.
    if (!student || this.isDestroyed) return;
    const name = `${student.firstName} ${student.lastName}`;
    toast(studentId ? `${name} נבחר/ה לקביעת שיעורים רציפה` : `קביעת השיעורים הרציפה ל${name} הופסקה`);
  }

  /** For a student who is chosen next. */
  async #write(choice: Promise<PendingDocument | undefined>): Promise<void> {
    // The caller has already started the choice, so it is under way while scheduling ends. One
    // that resolves to undefined creates nothing.
    await this.#schedule(null);
    const document = await choice;
    if (document) await createStudentDocument({ ...document, studentId: 0 });
  }

  protected override build(): void {
    this.title = 'יומן יומי';
    this.cashButtonVisible = true;
  }

  protected override initialize(): void {
    super.initialize();
    const calendar = this.#calendar;
    const act = (work: () => Promise<void>) => void this.run(work, { mask: false });
    const stop = () => act(() => this.#schedule(null));
    this.listen(calendarEvents.FastLessonSchedulingRequested, ({ studentId, studentFileId }) =>
      act(() => this.#schedule(studentId, studentFileId)),
    );
    this.listen(calendarEvents.StopFastLessonScheduling, stop);
    this.listen(controllerEvents.MenuButtonTapped, stop);
    this.listen(componentEvents.IconDetailFieldTapped, stop);
    this.on('cashButtonTapped', () => act(() => this.#write(getUsualDocument())));
    this.on('cashButtonTapHold', () => act(() => this.#write(chooseDocument())));
    act(async () => {
      await loadSelection(calendar);
      if (this.isDestroyed) return;
      const carousel = create(OneDayCarousel, { calendar });
      this.append(carousel, create(BackupLine));
      const comeBack = async () => {
        calendar.followToday();
        await loadSelection(calendar);
        await carousel.reload();
      };
      // Hooked up only after the first load, so an earlier show can't reload a carousel that isn't
      // there yet.
      this.on('show', () => act(comeBack));
    });
  }
}
