import { platform } from '@/platform/platform';
import { EventStream } from '@/utils/event_stream';
import * as Utils from '@/utils/utils';
import { ConfigHolder } from '../configuration/config_holder';
import type { InstancesModel } from '../configuration/server_config.model';
import { sessionManager } from '../session/session_manager';

/** A link has chosen this server instance. */
export const linkedInstances = new EventStream<InstancesModel>();

async function apply(link: string) {
  const { instances } = ConfigHolder.currentConfig;
  const instance = instances.find(({ name, url }) => name === link || url === link);
  if (!instance) {
    void Utils.log(`No server instance has the link ${link}`);
    return;
  }
  await sessionManager.selectServer(instance.url);
  linkedInstances.add(instance);
}

/** A link can name the server instance to use. Nobody who is signed in is moved to another. */
export async function startLinkListener() {
  const initialLink = await platform.links.getInitialLink();
  void Utils.log(`Initial link: ${initialLink}`);
  if (initialLink !== null) await apply(initialLink);
  platform.links.links.listen((link) => {
    void Utils.log(`On link: ${link}`);
    if (!sessionManager.isLoggedIn) apply(link).catch(Utils.logFailure);
  });
}
