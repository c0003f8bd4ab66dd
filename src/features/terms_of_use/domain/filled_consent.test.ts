import { expect, test } from 'vitest';
import { TermsOfUseModel } from '@/features/account/data/terms_of_use.model';
import { filledConsent } from './filled_consent';

const terms = new TermsOfUseModel({
  accepted: false,
  consent: '',
  privacyPolicy: 'https://rosewood.example/privacy?lang=en&full=1',
  privacyPolicyIsURL: true,
  email: 'help@rosewood.example',
  actionEmail: 'data@rosewood.example"><img src=x>',
  clientName: 'Rose & Wood <$&>',
  dataProtectionName: 'Office',
  dataProtectionSite: 'https://office.example/',
});

test.each([
  [
    'Write to <a class="x" id="mailLink" href="#"><b id="mailText">:</b></a>',
    'Write to <a id="mailLink" href="mailto:help@rosewood.example">help@rosewood.example:</b></a>',
  ],
  ['<i id="clientNameText"></i>', 'Rose &amp; Wood &lt;$&amp;&gt;</i>'],
  ['<i id="actionMailText"></i>', 'data@rosewood.example&quot;&gt;&lt;img src=x&gt;</i>'],
  ['<a id="pcpLink">', '<a id="pcpLink" href="https://rosewood.example/privacy?lang=en&amp;full=1">'],
  [
    '<a id="dataProtectionEntityLink"></a><a id="dataProtectionEntityLink"></a>',
    '<a id="dataProtectionEntityLink" href="https://office.example/"></a><a id="dataProtectionEntityLink"></a>',
  ],
  ['<p id="other">No values</p>', '<p id="other">No values</p>'],
])('%s', (consent, filled) => {
  expect(filledConsent(terms.copyWith({ consent }))).toBe(filled);
});

test('a privacy policy that is a text is not linked to', () => {
  const consent = '<a id="pcpLink">Privacy</a>';
  expect(filledConsent(terms.copyWith({ consent, privacyPolicyIsURL: false }))).toBe(consent);
});
