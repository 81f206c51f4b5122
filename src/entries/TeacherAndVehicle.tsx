import { getDataForSelectFromStore } from '../core/selectOptions';
import { teachersManager } from '../managers/TeachersManager';
import { vehiclesManager } from '../managers/VehiclesManager';
import type { Teacher } from '../model/Teacher';
import type { Vehicle } from '../model/Vehicle';
import { alert, create, SelectField } from '../platform/ui';
import { FieldSet } from '../platform/ui/fields/FieldSet';
import { run } from '../ui/run';

const nameOf = (teacher: Teacher) => teacher.getFormattedName();
const textOf = (vehicle: Vehicle) => vehicle.toStringDescriptionOrLicensePlate();

const loadTeacher = (id: number) => teachersManager.loadTeacherByIdAndConfig(id, { associations: { person: {} } });

/** The ids that are stored, and their records where they are loaded. */
export interface Assignment {
  teacherId: number;
  vehicleId: number;
  teacher?: Teacher | undefined;
  vehicle?: Vehicle | undefined;
}

/**
 * Who teaches, and on which of the vehicles that this teacher may use. Those that are out of use by now stay chosen
 * until the user chooses others.
 */
export class TeacherAndVehicle extends FieldSet {
  static override readonly tag: string = 'teacher-and-vehicle';

  hasVehicle = true;

  readonly #teacher = create(SelectField<number>, { name: 'teacherId', label: 'מורה' });
  readonly #vehicle = create(SelectField<number>, { name: 'vehicleId', label: 'רכב' });
  /** Those that were shown or offered. */
  readonly #vehicles = new Map<number, Vehicle>();
  /** The vehicle that was shown or chosen last, and with whom. Where another teacher can't use it, one stands in. */
  #meant = { teacherId: 0, vehicleId: 0 };
  #following: Promise<unknown> = Promise.resolve();
  #isTeacherChosen = false;

  /** Ends once the vehicle has followed the teacher that was chosen. */
  get following(): Promise<unknown> {
    return this.#following;
  }
  get teacherId(): number {
    return this.#teacher.value ?? 0;
  }
  /** Whether the user has chosen the teacher: without one, the first is shown. */
  get isTeacherChosen(): boolean {
    return this.#isTeacherChosen;
  }
  get vehicleId(): number {
    return this.#vehicle.value ?? 0;
  }
  get vehicle(): Vehicle | undefined {
    return this.#vehicles.get(this.vehicleId);
  }

  async assign({ teacherId, vehicleId, teacher, vehicle }: Assignment): Promise<void> {
    const teachers = await this.#offerTeachers();
    if (teacherId && !teachers.getById(teacherId)) teacher ??= await loadTeacher(teacherId);
    if (teacher) this.#teacher.choose({ text: nameOf(teacher), value: teacher.id }, { silent: true });
    else this.#teacher.setValue(teacherId || null, { silent: true });
    this.showVehicle(vehicleId, vehicle);
    // A teacher on their own uses every vehicle: there is nobody to divide them with.
    if (teachers.getCount() > 1) await this.#offerVehicles();
  }

  /** Offers those too that have come meanwhile. What is chosen stays. */
  async offerAnew(): Promise<void> {
    const teachers = await this.#offerTeachers();
    if (!this.hasVehicle) return;
    const isAlone = teachers.getCount() < 2 || !this.teacherId;
    const vehicles = isAlone
      ? vehiclesManager.getActiveVehicles()
      : await vehiclesManager.loadActiveVehiclesOfTeacher(this.teacherId);
    if (vehicles.getCount()) this.#offer(vehicles);
  }

  showVehicle(vehicleId: number, vehicle: Vehicle | undefined): void {
    if (vehicle) this.#vehicles.set(vehicle.id, vehicle);
    if (vehicle) this.#vehicle.choose({ text: textOf(vehicle), value: vehicle.id });
    else this.#vehicle.value = vehicleId;
    this.#keepVehicle();
  }

  #keepVehicle(): void {
    const { teacherId, vehicleId } = this;
    this.#meant = { teacherId, vehicleId };
  }

  async #offerTeachers() {
    const teachers = await teachersManager.loadActiveTeachers();
    this.#teacher.setOptions(getDataForSelectFromStore(teachers, nameOf), { silent: true });
    return teachers;
  }

  #offer(vehicles: Iterable<Vehicle>): void {
    for (const vehicle of vehicles) this.#vehicles.set(vehicle.id, vehicle);
    this.#vehicle.setOptions(getDataForSelectFromStore(vehicles, textOf), { silent: true });
  }

  async #offerVehicles(): Promise<void> {
    const { teacherId } = this;
    if (!this.hasVehicle || !teacherId) return;
    const vehicles = await vehiclesManager.loadActiveVehiclesOfTeacher(teacherId);
    // Answers may overtake each other; the last teacher counts.
    if (teacherId !== this.teacherId) return;
    if (vehicles.getCount()) this.#offer(vehicles);
    else void alert('אזהרה', 'אין למורה רכבים שמורשה ללמד עליהם');
  }

  async #changeTeacher(): Promise<void> {
    if (!this.hasVehicle) return;
    await this.#offerVehicles();
    const { options } = this.#vehicle;
    const offered = (id: number) => options.find(({ value }) => value === id);
    const { teacherId, vehicleId: value } = this.#meant;
    const vehicle = this.#vehicles.get(value);
    const own = teacherId === this.teacherId && { text: vehicle ? textOf(vehicle) : '', value };
    const next = own || (offered(value) ?? offered(this.vehicleId) ?? options[0]);
    if (next) this.#vehicle.choose(next, { silent: true });
  }

  protected override build(children: Node[]): void {
    super.build(this.hasVehicle ? [this.#teacher, this.#vehicle, ...children] : [this.#teacher, ...children]);
  }

  protected override initialize(): void {
    this.#offer(vehiclesManager.getActiveVehicles());
    this.#vehicle.on('change', () => this.#keepVehicle());
    this.#teacher.on('change', () => {
      this.#isTeacherChosen = true;
      this.#following = run(() => this.#changeTeacher(), { mask: false });
    });
  }
}
