import type { Watch } from './watch';

const fail = async () => {
  throw new Error('This device shares nothing with a watch');
};

/** For a device that no watch belongs to, such as a browser. */
export const noWatch: Watch = {
  isSupported: async () => false,
  configure: fail,
  deleteDataItems: fail,
  putDataItem: fail,
};
