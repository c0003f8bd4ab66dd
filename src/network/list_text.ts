/** Several values as the server reads them from one field: "[3,7]". */
export const listText = (values: readonly (string | number)[]) => `[${values.join(',')}]`;
