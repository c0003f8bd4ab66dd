/*
 * Reports the password rules to a signed-in user, changes that user's password, and gives out a
 * temporary one on a reset. Both POST handlers write the same two account fields: a reset sets
 * passwordMustChange, later replies carry it, and a successful change clears it. The change
 * handler writes only after its three checks have passed, so a rejected attempt leaves the account
 * as it was.
 */
import type { Account } from '../data/account';
import { Refusal } from './refusal';
import { signedIn, signedOut } from './route';
import { oneOf, text } from './shapes';

const minimumLength = 8;
const temporaryPassword = 'Marigold-1';
const rules = [/[a-z]/, /[A-Z]/, /[0-9]/, /[^a-zA-Z0-9]/];
/**
 * The rules must all match besides the length: "Marigold-1" has 10 characters and passes, while
 * "marigold1" fails for want of a capital and of a character that is neither letter nor digit.
 */
const isStrong = (password: string) =>
  password.length >= minimumLength && rules.every((rule) => rule.test(password));

const reply = (account: Account, success: boolean | null, message: string | null) => ({
  passwordChange: account.passwordMustChange,
  enforceStrongPassword: true,
  requiredMinimumCharsStrongPass: minimumLength,
  success,
  message,
});

export const passwordRoutes = [
  signedIn('GET', '/rest/WsDataManager/Password', {}, ({ account }) => reply(account, null, null)),
  signedIn(
    'POST',
    '/rest/WsDataManager/Password',
    { currentPassword: text, newPassword: text },
    ({ account, fields }) => {
      // A failed check is an ordinary answer with success false and not a Refusal, so the password
      // rules travel along with the reason.
      if (fields.currentPassword !== account.password) {
        return reply(account, false, 'The current password is wrong');
      }
      if (!isStrong(fields.newPassword)) return reply(account, false, 'The new password is too weak');
      if (fields.newPassword === account.password) return reply(account, false, 'This is your old password');
      account.password = fields.newPassword;
      // Has to happen before reply, which reads the flag from the account when it is called.
      account.passwordMustChange = false;
      return reply(account, true, null);
    },
  ),
  signedOut(
    'POST',
    '/rest/WsDataManager/Password/Reset',
    { username: text, method: oneOf('EMAIL', 'SMS') },
    ({ fields, data }) => {
      const account = data.account(fields.username);
      if (!account) throw new Refusal(404, 'nobody has this user name');
      account.password = temporaryPassword;
      account.passwordMustChange = true;
      data.messages.push({
        username: account.username,
        method: fields.method,
        text: `Your new password is ${temporaryPassword}`,
      });
    },
  ),
];
