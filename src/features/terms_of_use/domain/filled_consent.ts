import type { TermsOfUseModel } from '@/features/account/data/terms_of_use.model';

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
const escaped = (text: string) => text.replace(/[&<>"]/g, (character) => entities[character]);

const link = (id: string, address: string) => `<a id="${id}" href="${escaped(address)}">`;

/** The consent's HTML, in which the elements with certain ids give way to the values beside it. */
export function filledConsent(terms: TermsOfUseModel): string {
  const openingTags = {
    mailLink: link('mailLink', `mailto:${terms.email}`),
    mailText: escaped(terms.email),
    actionMailLink: link('actionMailLink', `mailto:${terms.actionEmail}`),
    actionMailText: escaped(terms.actionEmail),
    clientNameText: escaped(terms.clientName),
    dataProtectionEntityLink: link('dataProtectionEntityLink', terms.dataProtectionSite),
    dataProtectionEntityText: escaped(terms.dataProtectionName),
    ...(terms.privacyPolicyIsURL && { pcpLink: link('pcpLink', terms.privacyPolicy) }),
  };
  return Object.entries(openingTags).reduce(
    // Only the opening tag of the first such element is replaced: what it holds stays.
    (html, [id, tag]) => html.replace(new RegExp(`<[^<\\n]*?id="${id}".*?>`), () => tag),
    terms.consent,
  );
}
