/*
 * Joins the functions of the subject files into a single manager object. Object.assign copies them
 * onto the instance, so inside a method called on reportsManager, this is that instance. Names
 * must differ between the files, because a later one replaces an earlier one without a word.
 */
import { Manager } from './Manager';
import { cardFiles } from './reports/cardFiles';
import { diaryReports } from './reports/diaryReports';
import { documents } from './reports/documents';
import { invoices } from './reports/invoices';
import { letters } from './reports/letters';
import { moneyReports } from './reports/moneyReports';
import { movements } from './reports/movements';
import { studentCards } from './reports/studentCards';
import { studentLists } from './reports/studentLists';
import { studyTasks } from './reports/studyTasks';
import { support } from './reports/support';
import { testReports } from './reports/testReports';

class ReportsManager extends Manager {}

/** Everything that the vendor's report server lays out and sends by e-mail, a file for each subject. */
export const reportsManager = Object.assign(
  new ReportsManager(),
  cardFiles,
  diaryReports,
  documents,
  invoices,
  letters,
  moneyReports,
  movements,
  studentCards,
  studentLists,
  studyTasks,
  support,
  testReports,
);
