/*
 * Lists the devices: all of them when no username is sent, otherwise those whose `userList` holds
 * the person that `personInView` returns.
 */
import { personInView } from './access';
import { signedIn } from './route';
import { optional, text } from './shapes';

export const devicesRoutes = [
  signedIn('GET', '/rest/WsDataManager/Device', { username: optional(text) }, (call) => {
    if (call.fields.username === undefined) return call.data.devices;
    const { username } = personInView(call, call.fields.username);
    return call.data.devices.filter((device) => device.userList.includes(username));
  }),
];
