import type { ModelClass } from '../../data/Model';
import type { Charge } from '../../model/Charge';
import type { Expense } from '../../model/Expense';
import type { Income } from '../../model/Income';
import type { Lecture } from '../../model/Lecture';
import type { Lesson } from '../../model/Lesson';
import type { Meeting } from '../../model/Meeting';
import type { SponsorInvoice } from '../../model/SponsorInvoice';
import type { SponsorReceipt } from '../../model/SponsorReceipt';
import type { StudentInvoice } from '../../model/StudentInvoice';
import type { StudentReceipt } from '../../model/StudentReceipt';
import type { Test } from '../../model/Test';
import type { TestOtherStudents } from '../../model/TestOtherStudents';
import type { Theory } from '../../model/Theory';
import type { UserSettingKey } from '../userSettings';
import { declareEvents, event } from './event';

/** What the services announce after a record was stored, with its id rather than the record. */
export const managerEvents = declareEvents('Tamrix.managers.event', {
  ChargeCreated: event<{ chargeId: number; charge?: Charge; studentId?: number | undefined }>({
    discouraged: 'charge',
  }),
  ChargeEdited: event<{ chargeId: number; charge?: Charge; studentId?: number | undefined }>({ discouraged: 'charge' }),
  EntryAutoDone: event<{ model: ModelClass; id: number }>(),
  ExpenseCreated: event<{ entry: Expense }>({ id: 'evtManagerExpenseCreated' }),
  ExpenseEdited: event<{ entry: Expense }>({ id: 'evtManagerExpenseEdited' }),
  IncomeCreated: event<{ income: Income }>({ id: 'evtManagerIncomeCreated' }),
  IncomeEdited: event<{ income: Income }>({ id: 'evtManagerIncomeEdited' }),
  LectureCreated: event<{ lectureId: number; lecture?: Lecture }>({ discouraged: 'lecture' }),
  LectureEdited: event<{ lectureId: number; lecture?: Lecture }>({ discouraged: 'lecture' }),
  LessonCreated: event<{ lessonId: number; lesson?: Lesson }>({ discouraged: 'lesson' }),
  LessonEdited: event<{ lessonId?: number; lesson?: Lesson }>({ discouraged: 'lesson' }),
  ManagerReady: event(),
  MeetingCreated: event<{ meetingId: number; meeting?: Meeting }>({ discouraged: 'meeting' }),
  MeetingEdited: event<{ meetingId: number; meeting?: Meeting }>({ discouraged: 'meeting' }),
  SponsorInvoiceCreated: event<{ sponsorInvoiceId: number; sponsorInvoice?: SponsorInvoice }>({
    discouraged: 'sponsorInvoice',
  }),
  SponsorReceiptCreated: event<{ sponsorReceipt: SponsorReceipt }>(),
  SponsorReceiptEdited: event<{ sponsorReceipt: SponsorReceipt }>(),
  StudentInvoiceCreated: event<{ studentInvoiceId: number; studentInvoice?: StudentInvoice }>({
    discouraged: 'studentInvoice',
  }),
  StudentInvoiceEdited: event<{ studentInvoiceId: number; studentInvoice?: StudentInvoice }>({
    discouraged: 'studentInvoice',
  }),
  StudentReceiptCreated: event<{ studentReceiptId: number; studentReceipt?: StudentReceipt }>({
    discouraged: 'studentReceipt',
  }),
  StudentReceiptEdited: event<{ studentReceiptId: number; studentReceipt?: StudentReceipt }>({
    discouraged: 'studentReceipt',
  }),
  TestCreated: event<{ testId: number; test?: Test }>({ discouraged: 'test' }),
  TestEdited: event<{ testId: number; test?: Test }>({ discouraged: 'test' }),
  TestOtherStudentsCreated: event<{ testOtherStudentsId: number; testOtherStudents?: TestOtherStudents }>({
    discouraged: 'testOtherStudents',
  }),
  TestOtherStudentsEdited: event<{ testOtherStudentsId: number; testOtherStudents?: TestOtherStudents }>({
    discouraged: 'testOtherStudents',
  }),
  TheoryCreated: event<{ theoryId: number; theory?: Theory }>({ discouraged: 'theory' }),
  TheoryEdited: event<{ theoryId?: number; theory?: Theory }>({ discouraged: 'theory' }),
  UserSettingChanged: event<{ key: UserSettingKey; value: string | number }>(),
  VehicleChangedActiveState: event<{ vehicleId: number }>({ id: 'managers_evtVehicleChangedActiveState' }),
  VehicleCreated: event<{ vehicleId: number }>({ id: 'managers_evtVehicleCreated' }),
  VehicleDeleted: event<{ vehicleId: number }>({ id: 'managers_evtVehicleDeleted' }),
});
