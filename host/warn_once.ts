const told = new Set<string>();

/** Tells the operator on the host's console, however often it happens. */
export function warnOnce(message: string) {
  if (told.has(message)) return;
  told.add(message);
  console.warn(message);
}
