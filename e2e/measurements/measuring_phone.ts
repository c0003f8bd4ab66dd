import { ConfigHolder } from '@/core/configuration/config_holder';
import { getIt } from '@/core/injection/get_it';
import { supportedLanguages } from '@/core/localization/supported_languages';
import { translator } from '@/core/localization/translator';
import { sessionManager } from '@/core/session/session_manager';
import { AddMeasurementHelper } from '@/features/measurements/data/add_measurement_helper';
import { MeasurementsRepository } from '@/features/measurements/data/measurements.repository';
import { CredentialsModel } from '@/models/credentials.model';
import { MeasurementDataModel } from '@/models/measurement_data.model';
import { browserPlatform } from '@/platform/browser_platform';
import { installPlatform } from '@/platform/platform';
import { authenticationRepository } from '@/repositories/authentication.repository';
import { toLocalIsoString } from '@/utils/date_format';

/** What the page of a journey runs: the way of a reading from the device to the server, without the screens. */
const patient = { id: 1001, username: 'anna', password: 'sunflower' };

/** A session that a killed browser has left is taken up again. */
export async function start(serverUrl: string) {
  installPlatform(await browserPlatform());
  await translator.init(supportedLanguages.en);
  await ConfigHolder.initialize();
  await ConfigHolder.updateApiUrl(serverUrl);
  await sessionManager.init();
  if (sessionManager.credentials.username) return;
  const credentials = await authenticationRepository.login(patient.password, patient.username);
  if (!(credentials instanceof CredentialsModel)) throw new Error('The sign-in was refused');
  await sessionManager.setCredentials(credentials);
}

/**
 * Takes readings with rising values, and says of each when it may be listed. Each context has a device of its own:
 * what one device delivers twice for the same moment counts once.
 */
export async function keepMeasuring(mac: string, firstValue: number, onListed: (value: number) => void) {
  for (let value = firstValue; ; value += 1) {
    const reading = new MeasurementDataModel({
      date: toLocalIsoString(new Date()),
      data: [String(value)],
      dataType: ['BHR'],
      mac,
    });
    await AddMeasurementHelper.insertMeasurements([reading], patient.id);
    onListed(value);
  }
}

/** Sends everything that waits, and answers how much is left. */
export async function send() {
  const { id, username } = patient;
  const waiting = await AddMeasurementHelper.getDataBaseMeasurements(id);
  const people = { patient: username, sender: username };
  await AddMeasurementHelper.processBatchMeasurements(waiting, id, people, getIt(MeasurementsRepository));
  return (await AddMeasurementHelper.getDataBaseMeasurements(id)).length;
}

export async function keepSending() {
  for (;;) {
    await send();
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
}
