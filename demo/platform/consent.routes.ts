/*
 * Serves the consent page to a signed-in person and records that they agreed. The GET sends the
 * HTML, the values for its marked elements and the account's `termsAccepted`; the POST sets that
 * same flag on the account, so a later GET reports it as true.
 */
import { signedIn } from './route';

// The application fills the marked elements with the values beside the text.
const consent = `<h2>Terms of use</h2>
<p>This service helps <b><span id="clientNameText"></span></b> to follow your health at home. Your care team
sees the readings, tasks and messages that you send.</p>
<p>It does not replace an emergency call. If you feel very unwell, call 112.</p>
<h2>Your data</h2>
<p>We keep your data only for your care. Read our <a id="pcpLink">privacy policy</a>, or write to
<a id="mailLink"><span id="mailText"></span></a>.</p>
<p>To see, correct or delete your data, write to
<a id="actionMailLink"><span id="actionMailText"></span></a>. You may complain to the
<a id="dataProtectionEntityLink"><span id="dataProtectionEntityText"></span></a>.</p>`;

/**
 * The HTML leaves its spans empty and its links without a target, so it reads correctly only
 * together with the other fields of the GET. An element added to the text needs its value here
 * too.
 */
export const consentRoutes = [
  signedIn('GET', '/rest/WsDataManager/Consent', {}, ({ account }) => ({
    accepted: account.termsAccepted,
    consent,
    privacyPolicy: 'https://rosewood.example/privacy?lang=en&full=1',
    privacyPolicyIsURL: true,
    email: 'help@rosewood.example',
    actionEmail: 'my-data@rosewood.example',
    clientName: 'Rosewood Health & Care',
    dataProtectionName: 'Data Protection Office',
    dataProtectionSite: 'https://data-protection.example/',
  })),
  signedIn('POST', '/rest/WsDataManager/Consent', {}, ({ account }) => {
    // Setting the flag again changes nothing, so a repeated POST succeeds like the first.
    account.termsAccepted = true;
    return { success: true, message: null };
  }),
];
