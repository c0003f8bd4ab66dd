/*
 * Builds the catalogue of activities by category when the module loads, and finds an activity by
 * its number. The measurements follow typedGroups, so their ids shift if that order changes; the
 * other categories count up from a given first id.
 */
import { groups, typedGroups } from './groups';

/** Something that a carer can ask of a patient. */
export interface Activity {
  id: number;
  name: string;
  /** What to measure, for a measurement. */
  dataTypeGroupCode?: string;
}

interface ActivityCategory {
  id: number;
  name: string;
  activities: Activity[];
}

/**
 * Ids follow the order of the names: 'Video call' gets 401 and 'Follow-up call' 402, so a new name
 * belongs at the end.
 */
const named = (firstId: number, ...names: string[]): Activity[] =>
  names.map((name, index) => ({ id: firstId + index, name }));

/** The application has names of its own for the categories up to 5. */
export const activityCategories: readonly ActivityCategory[] = [
  {
    id: 1,
    name: 'Measurement',
    activities: typedGroups.map((code, index) => ({
      id: 101 + index,
      name: groups[code]!.name,
      dataTypeGroupCode: code,
    })),
  },
  { id: 2, name: 'Medication', activities: named(201, 'Take medicine') },
  {
    id: 3,
    name: 'Other',
    activities: named(301, 'A walk', 'Breathing exercises', 'Drink a glass of water', 'Change the dressing'),
  },
  { id: 4, name: 'Video call', activities: named(401, 'Video call', 'Follow-up call') },
  { id: 5, name: 'Visit', activities: named(501, 'Home visit') },
  { id: 7, name: 'Physiotherapy', activities: named(701, 'Stretching', 'Balance exercises') },
  { id: 8, name: 'Nothing yet', activities: [] },
];

/**
 * Gives undefined for an unknown id. For 501 it gives category 5 with 'Home visit'.
 */
export function findActivity(id: number) {
  const category = activityCategories.find(({ activities }) => activities.some((each) => each.id === id));
  const activity = category?.activities.find((each) => each.id === id);
  return category && activity && { category: category.id, activity };
}
