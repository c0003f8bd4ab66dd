import { type ReactNode, useState } from 'react';

interface KeptProps<T> {
  start: T;
  children: (value: T, setValue: (value: T) => void) => ReactNode;
}

/** Keeps the value of a component that leaves this to its caller. */
export function Kept<T>({ start, children }: KeptProps<T>) {
  const [value, setValue] = useState(start);
  return children(value, setValue);
}
