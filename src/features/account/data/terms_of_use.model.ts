import { anything, flag, mapOf, record, text } from '@/models/record';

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

const answers = mapOf(anything);
const withoutTexts = {
  ...{ consent: '', privacyPolicy: '', privacyPolicyIsURL: false, email: '', actionEmail: '' },
  ...{ clientName: '', dataProtectionName: '', dataProtectionSite: '' },
};

/** Whoever has accepted the terms can do without their texts. Nobody else may agree to an empty page. */
export function termsOfUseIn(answer: unknown) {
  const given = answers.read(answer);
  if (given.accepted !== true) return TermsOfUseModel.fromJson(given);
  const known = Object.entries(given).filter(([_, value]) => value !== null);
  return TermsOfUseModel.fromJson({ ...withoutTexts, ...Object.fromEntries(known) });
}
