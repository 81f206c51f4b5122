import { signatureImage } from '../signature';
import { StudentAppointment } from './StudentAppointment';

/** What lessons and tests answer: they take a teacher and a vehicle to the student. */
export abstract class DrivingAppointment extends StudentAppointment {
  getTeacherId(): number {
    return this.getStudentEntry().teacherId;
  }

  getVehicleTextForCalendar(): string {
    return this.getStudentEntry().getVehicleTextForCalendar();
  }

  getStudentAddress(): string | undefined {
    return this.getStudent()?.getFormattedAddress();
  }

  doesHavePickupPlace(): boolean {
    return this.getStudentEntry().pickupPlaceId > 0;
  }

  getCoronaSignatureForCalendar(): HTMLImageElement | undefined {
    return signatureImage(this.getStudentEntry());
  }
}
