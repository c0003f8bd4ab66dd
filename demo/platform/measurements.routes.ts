/*
 * Answers with measurements, their latest values and the thresholds they are judged by, and lets a
 * comment be changed. Stored measurements are filtered by owner and sorted by `newestFirst`, then
 * `measurementItem` joins each with its group, its owner's thresholds, the person who took it and
 * the device. `lastMeasurements` is exported and uses the same two steps. Who may be looked at is
 * settled by `personInView` before any data is returned.
 */
import type { Account } from '../data/account';
import { groups } from '../data/groups';
import type { Measurement } from '../data/measurements';
import type { PlatformData } from '../data/platform_data';
import { type Bounds, stateOf } from '../data/thresholds';
import { personInView } from './access';
import { Refusal } from './refusal';
import { signedIn } from './route';
import { day, digits, like, oneOf, text } from './shapes';

/**
 * The only page size that the route accepts. Page 2 covers the positions 30 to 59, and a page past
 * the end is an empty list.
 */
const pageSize = 30;

/**
 * The group must be a key of `groups`; the route checks codes that come from a request before they
 * are used.
 */
const types = (group: string) => Object.keys(groups[group]!.types);

function measurementItem(measurement: Measurement, data: PlatformData) {
  const { group, values } = measurement;
  const { name, unit } = groups[group]!;
  // The owner is the person measured, whose thresholds decide the state; the taker may be someone
  // else and appears as `formalEntity`.
  const owner = data.account(measurement.username)!;
  const taker = data.account(measurement.takenBy)!;
  return {
    date: measurement.date,
    fullDate: measurement.date,
    name,
    unit,
    values,
    sleepData: measurement.sleepData,
    state: stateOf(types(group), values, owner.thresholds),
    dataTypeGroupCode: group,
    units: unit,
    manual: measurement.manual,
    formalEntity: { idEntity: taker.idEntity, name: taker.person.name },
    deviceDescription:
      data.devices.find((device) => device.mac === measurement.mac)?.modelDescription ?? measurement.mac,
    comment: measurement.comment,
    id: measurement.id,
  };
}

/**
 * `filter` makes a new array, so the sort does not disturb the shared list. Comparing the dates as
 * text gives the order in time only while they are all written alike, with the year first.
 */
const newestFirst = (data: PlatformData, { username }: Account) =>
  data.measurements
    .filter((measurement) => measurement.username === username)
    .sort((one, other) => other.date.localeCompare(one.date));

/** The latest measurement of each group. */
export function lastMeasurements(data: PlatformData, account: Account) {
  const latest = new Map<string, Measurement>();
  // The list runs from new to old, so the first measurement met in a group is its latest and later
  // ones are passed over. The map keeps this order, which puts the group measured most recently
  // first.
  for (const each of newestFirst(data, account)) if (!latest.has(each.group)) latest.set(each.group, each);
  return [...latest.values()].map((measurement) => measurementItem(measurement, data));
}

// The platform writes every bound with a fraction: 70.0, never 70.
const bound = (value: number | null) =>
  value === null ? 'null' : Number.isInteger(value) ? value.toFixed(1) : String(value);
/**
 * Written by hand because `JSON.stringify` would turn 70.0 into 70. Bounds of 70, null and 99.5
 * come out as [70.0,null,99.5].
 */
const boundsText = ([type, bounds]: [string, Bounds]) => `"${type}":[${bounds.map(bound).join(',')}]`;

export const measurementsRoutes = [
  signedIn(
    'GET',
    '/rest/Mobile/Mhr/Measurements',
    {
      dataTypeGroups: like(/^\[([A-Z]+(,[A-Z]+)*)?\]$/, 'a list of codes in square brackets'),
      username: text,
      numPage: digits,
      numResults: oneOf(String(pageSize)),
      startDate: day,
      endDate: day,
    },
    (call) => {
      const { dataTypeGroups, username, numPage, startDate, endDate } = call.fields;
      // Without codes, every group counts.
      const codes = dataTypeGroups === '[]' ? Object.keys(groups) : dataTypeGroups.slice(1, -1).split(',');
      // An unknown code is refused and not just ignored, since it would otherwise look like a
      // group without measurements. Inherited names do not count as groups.
      const unknown = codes.find((code) => !Object.hasOwn(groups, code));
      if (unknown) throw new Refusal(400, `there is no data-type group "${unknown}"`);
      // Page 0 would start the slice at -30, which counts from the end of the list.
      if (numPage < 1) throw new Refusal(400, 'pages are counted from 1');
      return newestFirst(call.data, personInView(call, username))
        .filter(({ group, date }) => {
          // Only the day is compared, without the time, so a measurement late on the last day
          // still belongs to the range.
          const on = date.slice(0, 10);
          return codes.includes(group) && on >= startDate && on <= endDate;
        })
        .slice((numPage - 1) * pageSize, numPage * pageSize)
        .map((measurement) => measurementItem(measurement, call.data));
    },
  ),
  signedIn('GET', '/rest/WsDataManager/Measurements/Last', { username: text }, (call) =>
    lastMeasurements(call.data, personInView(call, call.fields.username)),
  ),
  signedIn('GET', '/rest/WsDataManager/MHR/Thresholds', { username: text }, (call) => {
    const { thresholds } = personInView(call, call.fields.username);
    // The text goes out as a finished response: returned as an object, it would be serialised
    // again and lose the fractions.
    return new Response(`{${Object.entries(thresholds).map(boundsText).join(',')}}`, {
      headers: { 'content-type': 'application/json' },
    });
  }),
  signedIn('PUT', '/rest/Mobile/Mhr/Measurement/:id', { idEntity: digits, comment: text }, (call) => {
    const measurement = call.data.measurements.find(({ id }) => id === call.id);
    if (!measurement) throw new Refusal(404, 'there is no such measurement');
    // The person comes from the stored measurement and not from the request; the `idEntity` that
    // was sent only has to agree with it.
    if (personInView(call, measurement.username).idEntity !== call.fields.idEntity) {
      throw new Refusal(400, '"idEntity" is not the person whose measurement it is');
    }
    // Replaces the earlier comment, also with an empty one if that is what the field holds.
    measurement.comment = call.fields.comment;
  }),
];
