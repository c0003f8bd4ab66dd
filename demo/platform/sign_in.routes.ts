/*
 * Two routes hand out tokens, one against a user name with a password digest, the other against a
 * refresh token. Both replies also carry the entity id and the suggested profile. A failed sign-in
 * to a known account sets captchaDue on it, and the next attempt reads that mark before it
 * compares the password.
 */
import { createHash } from 'node:crypto';
import type { Account } from '../data/account';
import type { Captchas } from './captcha';
import { Refusal } from './refusal';
import { open } from './route';
import { like, oneOf, optional, text } from './shapes';

const sha256 = (value: string) => createHash('sha256').update(value, 'utf8').digest('hex');

function checkCaptcha(account: Account, captchas: Captchas, answer: string | undefined) {
  if (!account.captchaDue) return;
  if (!answer) throw new Refusal(400, 'the captcha answer is missing', { error: 'captcha_missing' });
  if (!captchas.accepts(answer)) {
    throw new Refusal(400, 'the captcha answer is wrong', { error: 'captcha_error' });
  }
}

/** The profile code and institution that the platform suggests; some people choose for themselves. */
function suggestion({ person }: Account) {
  // Such a reply has no profile key, and its institution is 0.
  if (person.traits.choosesProfile) return { idInstitution: 0 };
  // Takes the first profile in key order and the first institution under it. The person needs at
  // least one of each, or this throws.
  const [profile, institutions] = Object.entries(person.institutions)[0]!;
  return { profile, idInstitution: institutions[0]!.idInstitution };
}

export const signInRoutes = [
  open(
    'POST',
    '/rest/AuthenticationService/OAuth/Token',
    {
      username: text,
      password: like(/^[0-9a-f]{64}$/, 'a SHA-256 digest in lower-case hexadecimal digits'),
      manufacturer: text,
      model: text,
      androidVersion: text,
      serial: oneOf('-'),
      language: oneOf('en', 'pt', 'it', 'nl'),
      gRecaptchaResponse: optional(text),
      gRecaptchaResponseFromWeb: optional(oneOf('true')),
    },
    ({ fields, data, tokens, captchas }) => {
      // True when just one of the two fields is there; both or neither pass.
      if ((fields.gRecaptchaResponse === undefined) !== (fields.gRecaptchaResponseFromWeb === undefined)) {
        throw new Refusal(400, 'the two captcha fields come together or not at all');
      }
      const account = data.account(fields.username);
      if (account) checkCaptcha(account, captchas, fields.gRecaptchaResponse);
      // The request carries a digest, so the stored password is hashed before the two are
      // compared. An unknown name gets the same answer as a wrong password.
      if (!account || sha256(account.password) !== fields.password) {
        if (account) account.captchaDue = true;
        throw new Refusal(401, 'the user name or the password is wrong', { error: 'unauthorized' });
      }
      const { traits } = account.person;
      if (traits.inactive)
        throw new Refusal(400, 'the account is not active', { error: 'entity_not_active' });
      // Reached after a full sign-in, so an inactive account keeps its mark. With alwaysCaptcha
      // the mark is set again at once.
      account.captchaDue = traits.alwaysCaptcha ?? false;
      return {
        entity: String(account.idEntity),
        ...tokens.issue(account.username),
        username: account.username,
        ...suggestion(account),
      };
    },
  ),
  open(
    'POST',
    '/rest/AuthenticationService/OAuth/Token/Refresh',
    { refresh_token: text },
    ({ fields, data, tokens }) => {
      const renewed = tokens.renew(fields.refresh_token);
      const account = data.account(renewed.username)!;
      return { entity: String(account.idEntity), ...renewed, ...suggestion(account) };
    },
  ),
];
