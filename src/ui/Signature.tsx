/*
 * Lets the user sign on a pad and hands the image over when the bar's confirm button is tapped.
 * `confirm` reads the pad, `#sign` puts the image into the record named in `target`, and
 * `complete` closes the screen and fires `SignatureCreated` with that same record. Nothing is
 * stored here, and without a record the event carries the image itself.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import type { FieldsOf } from '../core/events/event';
import { Button } from '../platform/ui/Button';
import { FieldSet } from '../platform/ui/fields/FieldSet';
import { SignaturePad } from '../platform/ui/signature/SignaturePad';
import { Hint } from './Hint';
import { Screen } from './Screen';
import './Signature.css';

const { SignatureCreated } = controllerEvents;

/** What is signed: one of the records, which the requester saves, or the health declaration. */
export type SignatureTarget = Omit<FieldsOf<typeof controllerEvents.SignatureCreationRequested>, 'title'>;

/** Takes a signature. An untouched pad signs with nothing, so it removes an earlier signature. */
export class Signature extends Screen {
  static override readonly tag: string = 'signature-form';

  /**
   * Has to be set before the user confirms; left empty, the signature counts as the health
   * declaration's.
   */
  target: SignatureTarget = {};

  protected override build(): void {
    this.confirmButtonVisible = true;
    this.append(
      <FieldSet title="חתום">
        <SignaturePad />
      </FieldSet>,
      <Button text="נקה" title="לחיצה ארוכה מנקה" onHold={() => this.get(SignaturePad).reset()} />,
      <Hint text="לחיצה ארוכה מנקה" />,
    );
  }

  protected override confirm(): void {
    // The argument is evaluated first, so the record holds the new image before anyone hears of
    // the event.
    this.complete(new SignatureCreated(this.#sign(this.get(SignaturePad).getSignatureAsImage())));
  }

  /** Writes the image where it belongs and answers what the requester is told. */
  #sign(image: string): FieldsOf<typeof SignatureCreated> {
    // The first record found in the order below gets the image; one further down would be left
    // alone.
    const { studentFileLicenseChapterSignature, studyTasksSummarySignature, isProfessionalSignature } = this.target;
    const { studentFileSignature, teacherSignature } = this.target;
    if (studentFileLicenseChapterSignature) {
      studentFileLicenseChapterSignature.signature = image;
      return { studentFileLicenseChapterSignature };
    }
    if (studyTasksSummarySignature) {
      if (isProfessionalSignature) studyTasksSummarySignature.professionalSignature = image;
      else studyTasksSummarySignature.studentSignature = image;
      // A flag that the requester left out is told as false, in line with the student's signature
      // written above.
      return { studyTasksSummarySignature, isProfessionalSignature: isProfessionalSignature ?? false };
    }
    if (studentFileSignature) {
      studentFileSignature.signature = image;
      return { studentFileSignature };
    }
    if (teacherSignature) {
      teacherSignature.signature = image;
      return { teacherSignature };
    }
    return { coronaSignature: image };
  }
}
