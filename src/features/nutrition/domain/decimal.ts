/** Whole, or with one decimal: "1.000" may mean a thousand to the one who types it. */
export const isDecimal = (text: string) => /^\d+(\.\d)?$/.test(text);
