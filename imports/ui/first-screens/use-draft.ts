import { useState } from "korvessa-vendor/react";

/** For this tab: what was typed is still there when somebody comes back to a page, or loads it again. */
const storage = (): Storage | undefined => {
  try {
    return window.sessionStorage;
  } catch {
    // The browser is told to keep nothing.
    return undefined;
  }
};

const keyOf = (name: string): string => `draft ${name}`;

export function forgetDrafts(names: readonly string[]): void {
  for (const name of names) storage()?.removeItem(keyOf(name));
}

/** A text that somebody types, under a name. Not for passwords. */
export function useDraft(name: string, initial = ""): readonly [string, (text: string) => void] {
  const [text, setText] = useState(() => storage()?.getItem(keyOf(name)) ?? initial);
  return [
    text,
    (next) => {
      setText(next);
      storage()?.setItem(keyOf(name), next);
    },
  ];
}
