import { DatabaseHelper } from '@/core/data/database_helper';
import { SettledImports } from '@/core/data/settled_imports';
import * as Utils from '@/utils/utils';
import type { ActivityModel } from './activity.model';

const nothing: ReadonlySet<string> = new Set();

/** What a patient has once sent, or left out when they sent: it is offered no more. The phone remembers it. */
export const SettledActivities = {
  async find(patientId: number): Promise<ReadonlySet<string>> {
    try {
      return await (await DatabaseHelper.database).transaction((session) =>
        SettledImports.find(session, patientId),
      );
    } catch (error) {
      // What the server has is known all the same.
      Utils.logFailure(error);
      return nothing;
    }
  },

  async add(activities: readonly ActivityModel[], patientId: number) {
    const moments = activities.map(({ momentAndKind }) => momentAndKind);
    await (await DatabaseHelper.database).transaction((session) =>
      SettledImports.add(session, patientId, moments),
    );
  },
};
