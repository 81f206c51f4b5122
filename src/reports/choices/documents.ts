/*
 * Makes the fields for choosing documents by dates, teachers, vehicles and sponsors, and turns
 * what was chosen into the request for the invoices report.
 */
import type { InvoicesRequest } from '../../managers/reports/invoices';
import { create } from '../../platform/ui/Component';
import { CheckboxField } from '../../platform/ui/fields/CheckboxField';
import { DateRangeFieldSet } from '../../ui/DateRangeFieldSet';
import { pickSomeVehicles, pickTeachers } from './pickers';

/** Of which documents a report is. */
export const pickDocuments = () => ({
  dates: create(DateRangeFieldSet, { title: 'טווח תאריכים' }),
  teachers: pickTeachers(),
  vehicles: pickSomeVehicles(),
  sponsors: create(CheckboxField, { label: 'כלול חשבוניות/קבלות גוף מימון', value: true }),
});

/**
 * Reads the fields when called, so it belongs at the moment of sending. Its parameter follows the
 * type of `pickDocuments`, so a field renamed there fails to compile here.
 */
export function requestOf({ dates, teachers, vehicles, sponsors }: ReturnType<typeof pickDocuments>): InvoicesRequest {
  return {
    includeSponsorDocuments: sponsors.checked,
    teacherIds: teachers.ids,
    vehicleIds: vehicles.ids,
    from: dates.span.start,
    to: dates.span.finish,
  };
}
