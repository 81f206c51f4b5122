/*
 * Builds an unsaved study file by settling teacher, vehicle and agreement in turn. Each answer
 * narrows or permits the next question, and a missing one ends the whole with `undefined`, so
 * callers must check for that before they add or save the file.
 */
import { getDataForSelectFromStore, type SelectOption } from '../../core/selectOptions';
import { agreementsManager } from '../../managers/AgreementsManager';
import { teachersManager } from '../../managers/TeachersManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import { StudentFile } from '../../model/StudentFile';
import { StudentFileAgreement } from '../../model/StudentFileAgreement';
import { alert } from '../../platform/ui/messageBox';
import { chooseFromList } from '../../platform/ui/pickers/chooseOption';

/**
 * A new study file with its price agreement, not stored yet. Nothing when the user gives up or leaves the screen, or
 * where there is nothing to choose from.
 */
export async function createDefaultFile(screen: HTMLElement): Promise<StudentFile | undefined> {
  /** Asks only where there is a choice. */
  const choose = async <V>(options: readonly SelectOption<V>[], title: string): Promise<V | undefined> => {
    // No option gives `undefined`, a single one is taken without asking, and two or more bring up
    // the list, unless the screen was left meanwhile.
    if (options.length < 2) return options[0]?.value;
    return screen.inert ? undefined : chooseFromList(options, { title });
  };

  const teachers = await teachersManager.loadActiveTeachers();
  const teacher = await choose(
    getDataForSelectFromStore(teachers, (one) => one.getFormattedName(), true),
    'בחר מורה',
  );
  if (!teacher) return undefined;

  let vehicles = vehiclesManager.getVehiclesForPicker();
  // With a single teacher the general vehicle list serves; with several, only the vehicles
  // permitted to the chosen one are offered.
  if (teachers.getCount() > 1) {
    const permitted = await vehiclesManager.loadActiveVehiclesOfTeacher(teacher.id);
    vehicles = vehiclesManager.getVehiclesPickerData(permitted);
    if (!vehicles.length) await alert('שגיאה', 'אין למורה רכבים שמורשה ללמד עליהם');
  }
  const vehicle = await choose(vehicles, 'בחר רכב');
  // Without a vehicle the agreements are neither loaded nor asked for, and the check below ends
  // it.
  const agreementId = vehicle && (await choose(await agreementsManager.loadActiveAgreementsForPicker(), 'בחר הסכם'));
  if (!agreementId) return undefined;

  const file = new StudentFile({ defaultTeacherId: teacher.id });
  file.vehicle = vehicle;
  file.studentFileAgreements.add(new StudentFileAgreement({ agreementId }));
  return file;
}
