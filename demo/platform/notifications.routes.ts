/*
 * Handles a person's notifications, push tokens and choice of contact channels, each for the
 * signed-in account alone. Notifications are listed by page and marked as seen in place. Push
 * tokens lead from token to username in a shared map, which registering fills and unregistering
 * empties.
 */
import { Refusal } from './refusal';
import { signedIn } from './route';
import { digits, flag, oneOf, text } from './shapes';

const pageSize = 10;

export const notificationsRoutes = [
  signedIn(
    'GET',
    '/rest/WsDataManager/Notifications',
    { username: text, pageNumber: digits, itemsPerPage: oneOf(String(pageSize)) },
    ({ data, account, fields }) => {
      if (fields.username !== account.username) throw new Refusal(403, 'notifications are for their owner');
      // Page 1 starts at 0 and page 3 at 20. Page 0 gives -10, which `slice` would count from the
      // end, so it is refused below.
      const start = (fields.pageNumber - 1) * pageSize;
      if (start < 0) throw new Refusal(400, 'pages are counted from 1');
      // The username served only to filter and is left out of what is sent.
      return data.notifications
        .filter((notification) => notification.username === account.username)
        .slice(start, start + pageSize)
        .map(({ username, ...notification }) => notification);
    },
  ),
  signedIn(
    'POST',
    '/rest/WsDataManager/Notification/Viewed',
    { idNotification: digits, resolved: oneOf('false'), noteMessage: oneOf('') },
    ({ data, account, fields }) => {
      const seen = data.notifications.find((each) => each.idNotification === fields.idNotification);
      // The `?.` covers two cases at once: an unknown number gives undefined, which equals no
      // username, and another person's notification has a different one.
      if (seen?.username !== account.username) throw new Refusal(404, 'there is no such notification');
      seen.watched = true;
    },
  ),
  signedIn('POST', '/rest/WsDataManager/Firebase/Register', { token: text }, ({ data, account, fields }) => {
    if (!fields.token) throw new Refusal(400, 'the push token is empty');
    if (fields.token.startsWith('{')) throw new Refusal(400, "the messaging service's tokens are no JSON");
    // The token is the key, so it belongs to one person at a time: if somebody else signs in on
    // the same device and registers it, it passes to them.
    data.pushTokens.set(fields.token, account.username);
  }),
  signedIn(
    'POST',
    '/rest/WsDataManager/Firebase/Unregister',
    { token: text },
    ({ data, account, fields }) => {
      // Only the present owner can remove a token. Once it has passed to another person, the
      // former owner gets 404 and the new registration stays.
      if (data.pushTokens.get(fields.token) !== account.username) {
        throw new Refusal(404, 'this push token is not registered for this person');
      }
      data.pushTokens.delete(fields.token);
    },
  ),
  signedIn('GET', '/rest/WsDataManager/Preferences/Contact', {}, ({ account }) => account.contactChannels),
  signedIn(
    'POST',
    '/rest/WsDataManager/Preferences/Contact',
    { email: flag, iptv: flag, sms: flag },
    ({ account, fields: { email, iptv, sms } }) => {
      // The three channels are replaced together, so a request has to send all of them and not
      // just the one that changed.
      account.contactChannels = { sms, email, iptv };
    },
  ),
];
