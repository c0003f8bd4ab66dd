import { useEffect, useRef, useState } from 'react';
import * as Utils from '@/utils/utils';

const typingPauseMs = 300;

export type SuggestionsCallback<T> = (text: string) => Iterable<T> | Promise<Iterable<T>>;

/** Undefined while none are wanted. */
type Suggestions<T> = readonly T[] | 'loading' | 'failed' | undefined;

/** Fetches suggestions once typing pauses. Only the answer for the latest text counts. */
export function useSuggestions<T>(fetchFor: SuggestionsCallback<T>) {
  const [suggestions, setSuggestions] = useState<Suggestions<T>>();
  const latest = useRef<{ timer?: ReturnType<typeof setTimeout> }>({});

  function forget() {
    clearTimeout(latest.current.timer);
    latest.current = {};
  }

  async function load(text: string) {
    const request = latest.current;
    const show = (found: Suggestions<T>) => request === latest.current && setSuggestions(found);
    show('loading');
    try {
      show([...(await fetchFor(text))]);
    } catch (error) {
      Utils.logFailure(error);
      show('failed');
    }
  }

  function suggestFor(text: string) {
    forget();
    // Keyboards add a blank after a word.
    latest.current.timer = setTimeout(() => void load(text.trim()), typingPauseMs);
  }

  function close() {
    forget();
    setSuggestions(undefined);
  }

  useEffect(() => () => clearTimeout(latest.current.timer), []);
  return { suggestions, suggestFor, close };
}
