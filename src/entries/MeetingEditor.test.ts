/*
 * Drives the meeting editor through its screens and checks what ends up stored. Each test builds
 * an empty school, starts the screens and opens the editor by an event, either to create a meeting
 * or to edit a stored one. Saving runs on after the press or the event, so the expectations poll
 * the stored data until the change shows. The first test carries one meeting from booking through
 * cancellation to a later change; the second moves a meeting without filling in any field.
 */
import { expect, test, vi } from 'vitest';
import { anEntry, aTeacher, at, emptySchool } from '../../test/school';
import { acknowledge, arrives, openScreen, startScreens } from '../../test/screens';
import { calendarEvents } from '../core/events/calendarEvents';
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { settingsManager } from '../managers/SettingsManager';
import { Entry } from '../model/Entry';
import { Meeting } from '../model/Meeting';
import { findField } from '../platform/ui';
import { fill, press } from '../platform/ui/testing';

test('a meeting is booked for a teacher, and a cancelled one can still be changed', async () => {
  const school = await emptySchool();
  await aTeacher();
  // Two teachers are needed here: with the second as the default, a form that merely took the
  // first one would fail the check of teacherId.
  const second = await aTeacher();
  const navigation = await startScreens();
  await settingsManager.setUserSetting('defaultTeacherForEditMeetingView', second.id);
  const load = async () => (await school.loadMeetingsByConfig({ associations: { entry: {} } })).records;

  const entryDateAndTime = new Date('2026-03-01 10:00');
  await openScreen(
    navigation,
    new calendarEvents.EntryCreationRequested({
      entryType: 'meeting',
      entryDateAndTime,
      entryParams: { duration: 60 },
    }),
  );
  // The subject is still empty, so this first attempt must end in the message and store nothing;
  // the length of 1 below counts only the second attempt.
  press('אישור');
  await acknowledge('יש להזין נושא');
  fill('נושא', 'רואה חשבון');
  press('אישור');
  await vi.waitFor(async () => expect(await load()).toHaveLength(1));
  const meeting = (await load())[0] as Meeting;
  expect(meeting).toMatchObject({ teacherId: second.id });
  // The finish follows from the requested duration: 10:00 plus 60 minutes is 11:00.
  expect(meeting.entry).toMatchObject({
    start: at('2026-03-01 10:00'),
    finish: at('2026-03-01 11:00'),
    status: Entry.STATUS_RESERVATION,
    comment: 'רואה חשבון',
  });

  await meeting.entry!.setData({ status: Entry.STATUS_CANCELLED });
  await meeting.entry!.save();
  await openScreen(navigation, new controllerEvents.EntryEditRequested({ modelName: 'Meeting', entryId: meeting.id }));
  expect(findField(navigation.activeView!, 'entryFinishTime')!.disabled).toBe(false);
  // Shortens the cancelled meeting from 60 to 45 minutes; the status must stay cancelled, not fall
  // back to a reservation.
  fill('סיום', new Date('2026-03-01 10:45'));
  press('אישור');
  await vi.waitFor(async () =>
    expect((await load())[0]!.entry).toMatchObject({
      finish: at('2026-03-01 10:45'),
      status: Entry.STATUS_CANCELLED,
      comment: 'רואה חשבון',
    }),
  );
});

test('a meeting for all teachers stays so when it is moved from the calendar', async () => {
  const school = await emptySchool();
  await aTeacher();
  // A teacherId of 0 stands for all teachers, though the school has one who could be filled in by
  // mistake.
  const meeting = new Meeting({ teacherId: 0 });
  meeting.entry = anEntry({ start: '2026-03-01 10:00', status: Entry.STATUS_RESERVATION });
  meeting.entry.comment = 'ישיבה';
  const { id: entryId } = await meeting.saveIncludingHasOneAssociations();
  const navigation = await startScreens();
  const moveTo = new Date('2026-03-01 11:30');
  eventCentral.fire(null, new controllerEvents.EntryEditRequested({ entryId, modelName: 'Meeting', moveTo }));
  await vi.waitFor(async () =>
    expect(await school.values('SELECT start FROM entries')).toEqual([at('2026-03-01 11:30')]),
  );
  // Checked only after the new start is stored, so a teacher written by the same save would show
  // up here.
  expect(await school.values('SELECT teacherId FROM meetings')).toEqual([0]);
  await arrives(navigation, 'יומן');
});
