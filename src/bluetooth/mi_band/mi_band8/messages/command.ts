/*
 * Joins the messages of all areas into a single Command, which carries a type, a subtype and a
 * field for each area. Both TypeScript types are derived from it, so a field added here reaches
 * them by itself.
 */
import { Auth } from './auth';
import { Calendar, DataUpload, Music, Phonebook, Watchface } from './contents';
import { Health } from './health';
import { message, uint32 } from './message';
import { Notification } from './notification';
import { Schedule } from './schedule';
import { System } from './system';
import { Weather } from './weather';

export const Command = message('Command', {
  type: [1, uint32],
  subtype: [2, uint32],
  auth: [3, Auth],
  system: [4, System],
  watchface: [6, Watchface],
  notification: [9, Notification],
  health: [10, Health],
  weather: [12, Weather],
  calendar: [14, Calendar],
  schedule: [19, Schedule],
  music: [20, Music],
  phonebook: [23, Phonebook],
  dataUpload: [24, DataUpload],
  status: [100, uint32],
});

export type Command = ReturnType<typeof Command.fromBuffer>;
/**
 * What may be written is typed apart from what is read.
 */
export type CommandToSend = Parameters<typeof Command.writeToBuffer>[0];

/** The types of the commands that the driver sends and understands. */
export const group = { auth: 1, system: 2, health: 8 };
