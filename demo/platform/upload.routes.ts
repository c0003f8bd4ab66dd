/*
 * Takes batches of readings and turns them into the measurements that the platform holds. The
 * field shapes come first, then the handler checks sender, device and person of each reading, and
 * storing begins once the whole batch has passed. From there on readings succeed or fail one by
 * one: a 409 names by position those that were held already or could not be stored, while the
 * others of the batch have been kept.
 */
import { isDeepStrictEqual } from 'node:util';
import { groups } from '../data/groups';
import type { Measurement, SleepStage } from '../data/measurements';
import type { PlatformData } from '../data/platform_data';
import { personInView } from './access';
import { Refusal } from './refusal';
import { signedIn } from './route';
import { bool, json, like, list, object, oneOf, optional, text } from './shapes';

const batchSize = 20;

/**
 * Collected from all groups, so a type added to a group is accepted in readings without a change
 * here.
 */
const dataTypes = Object.values(groups).flatMap((group) => Object.keys(group.types));

/** Fitness bands and health stores write two of them differently. */
const stages = ['SLEEPING', 'AWAKE', 'OUT_OF_BED', 'OUTOFBED', 'LIGHT', 'DEEP', 'REM', 'UNKNOWN'] as const;

const reading = object({
  mac: text,
  username: text,
  date: like(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/, 'a date and time (yyyy-MM-dd HH:mm:ss)'),
  formalUsername: text,
  comment: text,
  manual: bool,
  sleepDataList: optional(
    list(
      object({
        startTime: like(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d/, 'a date and time with a blank between'),
        endTime: like(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d/, 'a date and time with a blank between'),
        stage: oneOf(...stages),
      }),
    ),
  ),
  dataList: optional(
    list(object({ value: like(/^-?\d+(\.\d+)?$/, 'a number as text'), dataType: oneOf(...dataTypes) })),
  ),
});

type Reading = ReturnType<typeof reading>;

/** What a person can have typed, whether or not it was offered with the devices. */
const typed = new Set(Object.values(groups).map(({ typedAs }) => typedAs));

/** Health stores have no device of their own. */
const healthStore = 'API';

/**
 * Turns "2026-01-05 23:10:00" into "2026-01-05T23:10:00", the form in which measurements are held
 * and compared.
 */
const withT = ({ startTime, endTime, stage }: SleepStage): SleepStage => ({
  startTime: startTime.replace(' ', 'T'),
  endTime: endTime.replace(' ', 'T'),
  stage,
});

/** One reading can hold several measurements: a blood pressure comes with its heart rate. */
function measurementsOf(sent: Reading): Omit<Measurement, 'id'>[] {
  const common = {
    username: sent.username,
    takenBy: sent.formalUsername,
    date: sent.date.replace(' ', 'T'),
    manual: sent.manual,
    mac: sent.mac,
    comment: sent.comment || null,
  };
  if (sent.sleepDataList?.length && !sent.dataList) {
    return [{ ...common, group: 'SLP', values: [], sleepData: sent.sleepDataList.map(withT) }];
  }
  // An empty "dataList" beside a filled "sleepDataList" ends here too, because an empty array is
  // truthy and fails the test above.
  if (!sent.dataList?.length || sent.sleepDataList) {
    throw new Refusal(400, 'a reading carries either "dataList" or "sleepDataList", and not an empty one');
  }
  // A repeated type overwrites its entry, so two values of BTV leave a map of size 1 for a list of
  // 2.
  const given = new Map(sent.dataList.map(({ dataType, value }) => [dataType, value]));
  if (given.size < sent.dataList.length) throw new Refusal(400, 'a reading has two values of one data type');
  // Values follow the order of the group's types and not the order sent; otherwise the same
  // reading with its list rearranged would count as new. A group without any value is skipped, one
  // with only some is refused.
  return Object.entries(groups).flatMap(([group, { types }]) => {
    const values = Object.keys(types).flatMap((type) => given.get(type) ?? []);
    if (values.length === 0) return [];
    if (values.length < Object.keys(types).length) throw new Refusal(400, `a value of ${group} is missing`);
    return [{ ...common, group, values, sleepData: null }];
  });
}

// Who sends it and with which comment makes no other measurement of it.
const identity = ['username', 'mac', 'group', 'date', 'values', 'sleepData'] as const;

/**
 * Values are compared as text, so "36.9" and "36.90" are two measurements.
 */
const isHeld = (data: PlatformData, sent: Omit<Measurement, 'id'>) =>
  data.measurements.some((held) => identity.every((key) => isDeepStrictEqual(held[key], sent[key])));

export const uploadRoutes = [
  signedIn('POST', '/rest/Mobile/Mhr/Measurements', { data: json(list(reading)) }, (call) => {
    const { data, account } = call;
    const batch = call.fields.data;
    if (batch.length === 0 || batch.length > batchSize) {
      throw new Refusal(400, `a batch has 1 to ${batchSize} readings, not ${batch.length}`);
    }
    // The whole batch is checked before anything of it is stored.
    const checked = batch.map((sent) => {
      if (sent.formalUsername !== account.username) throw new Refusal(403, 'the sender is someone else');
      // A typed address counts only together with the manual flag; without it the address must
      // belong to a device.
      const isTyped = sent.manual && typed.has(sent.mac);
      if (sent.mac !== healthStore && !isTyped && !data.devices.some(({ mac }) => mac === sent.mac)) {
        throw new Refusal(400, `no device has the address "${sent.mac}"`);
      }
      const { unstorable } = personInView(call, sent.username);
      const fails = sent.dataList?.some(({ dataType }) => unstorable.includes(dataType)) ?? false;
      return { fails, measurements: measurementsOf(sent) };
    });
    const alreadyRegistered: number[] = [];
    const otherError: number[] = [];
    // The lookup runs between the additions, so a reading that occurs twice in one batch is stored
    // the first time and reported the second. A partly held reading adds what is new and is not
    // reported.
    checked.forEach(({ fails, measurements }, position) => {
      const unknown = measurements.filter((each) => !isHeld(data, each));
      if (fails) otherError.push(position);
      else if (unknown.length === 0) alreadyRegistered.push(position);
      else for (const measurement of unknown) data.addMeasurement(measurement);
    });
    // Runs before the 409 is thrown, so a health store's upload is noted even if nothing of it was
    // new.
    for (const { username } of batch.filter(({ mac }) => mac === healthStore)) {
      personInView(call, username).lastUploads.measurements = new Date();
    }
    if (alreadyRegistered.length + otherError.length === 0) return;
    throw new Refusal(
      409,
      `already held: [${alreadyRegistered}], could not be stored: [${otherError}], the rest is stored`,
      { alreadyRegistered, otherError },
    );
  }),
];
