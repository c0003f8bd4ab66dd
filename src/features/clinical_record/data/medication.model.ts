import { integer, listOf, optional, record, text, withDefault } from '@/models/record';

/** A medication that a patient takes or has taken. */
export class MedicationModel extends record({
  medicationId: optional(integer),
  activeSubstanceName: text,
  dosage: optional(text),
  /** Such as tablets or drops. */
  form: optional(text),
  indications: optional(text),
  /** Its name on the box. */
  medicine: optional(text),
  /** "TIMES_OF_DAY", or how often it is taken. */
  type: withDefault(text, ''),
  timesOfDay: optional(listOf(text)),
  startDate: withDefault(text, ''),
  /** Absent while it goes on. */
  endDate: optional(text),
}) {
  /** "Tablet - 500 mg" */
  get formDosage() {
    return [this.form, this.dosage].filter(Boolean).join(' - ');
  }

  /** "Paracetamol (Tablet - 500 mg)" */
  get cardTitle() {
    return this.form ? `${this.activeSubstanceName} (${this.formDosage})` : this.activeSubstanceName;
  }
}
