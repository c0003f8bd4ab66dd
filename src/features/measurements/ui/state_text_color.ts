const colors = ['text-readable-green', 'text-readable-yellow', 'text-alert'];

/** The class for text about a measurement in this state: 0 good, 1 alert, anything else critical. */
export const textColorByState = (state: number) => colors[state] ?? colors[2];
