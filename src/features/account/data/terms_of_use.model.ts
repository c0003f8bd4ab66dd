import { flag, record, text } from '@/models/record';

/** The terms that the user has to accept, and whether that is done. */
export class TermsOfUseModel extends record({
  accepted: flag,
  /** HTML whose elements with certain ids stand for the values below. */
  consent: text,
  privacyPolicy: text,
  privacyPolicyIsURL: flag,
  email: text,
  /** For those who exercise their rights over their data. */
  actionEmail: text,
  clientName: text,
  dataProtectionName: text,
  dataProtectionSite: text,
}) {}
