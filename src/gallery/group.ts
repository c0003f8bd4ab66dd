import type { ReactNode } from 'react';

/**
 * A file in `groups/` shows some components in each of their states. It is listed under its file's name:
 *
 *     export default {
 *       specimens: { 'Main button, waiting': <AppButtonWidget text="Save" isLoading /> },
 *       dialogs: { 'Delete a survey': () => rootNavigator.showDialog(() => <DeleteDialog … />) },
 *     } satisfies Group;
 */
export interface Group {
  /** Drawn one below the other. */
  specimens?: Record<string, ReactNode>;
  /** Each gets a button that opens it. */
  dialogs?: Record<string, () => unknown>;
}

const files = import.meta.glob<{ default: Group }>('./groups/*.tsx');
const nameOf = (path: string) => path.replace(/^.*\/|\.tsx$/g, '');

export const groupNames = Object.keys(files).map(nameOf);

export async function loadGroup(name: string): Promise<Group> {
  const path = Object.keys(files).find((each) => nameOf(each) === name);
  if (!path) throw new Error(`There is no group "${name}"`);
  return (await files[path]()).default;
}
