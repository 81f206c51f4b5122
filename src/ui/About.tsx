/*
 * Shows the version and the start times in read-only fields. The values are read once, while the
 * screen is built, so a measurement that finishes later isn't added to an open screen.
 */
import { logger } from '../core/Log';
import { startTimes } from '../core/startTimes';
import { lastUpdater, TAMRIX_VERSION, versionDate } from '../core/version';
import { FieldSet } from '../platform/ui/fields/FieldSet';
import { Form } from '../platform/ui/fields/Form';
import { TextField } from '../platform/ui/fields/TextField';
import { Screen } from './Screen';

const line = (label: string, value: string | number) => <TextField label={label} value={String(value)} readOnly />;

/** Which build this is, and how long its parts took to start, in milliseconds. */
export class About extends Screen {
  static override readonly tag: string = 'about';

  protected override build(): void {
    this.title = 'אודות';
    const [page] = performance.getEntriesByType('navigation');
    // The browser may give no navigation entry. The check then yields 0 instead of failing on
    // undefined.
    const pageReady = page instanceof PerformanceNavigationTiming ? page.domInteractive : 0;
    // The start is shown as a difference: with a page start of 200 and an application start of
    // 950.4, the line says 750.
    const { pageStart, applicationStart } = startTimes;
    this.append(
      <Form>
        <FieldSet title="גרסה">
          {line('תאריך גרסה', versionDate)}
          {line('מספר עדכון', TAMRIX_VERSION)}
          {line('מעדכן אחרון', lastUpdater)}
          {line('פרמטרים', 'R')}
        </FieldSet>
        <FieldSet title="ביצועים">
          {line('טעינת הדף', Math.round(pageReady))}
          {line('הפעלת היישום', Math.round(applicationStart - pageStart))}
          {logger.finishedMeasurements.map(({ id, delta }) => line(id, delta))}
        </FieldSet>
      </Form>,
    );
  }
}
