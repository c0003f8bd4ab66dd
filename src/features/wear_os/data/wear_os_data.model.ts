import { record, secret, text } from '@/models/record';

/** What the watch needs to speak with the server by itself. */
export class WearOsDataModel extends record({
  username: text,
  refreshToken: secret(text),
  instanceUrl: text,
}) {}
