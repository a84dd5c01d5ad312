import type { KeyboardEvent } from "korvessa-vendor/react";

type Key = Pick<KeyboardEvent, "altKey" | "code" | "ctrlKey" | "key" | "metaKey" | "shiftKey">;

/** Alt and Shift with a letter or a digit. What is printed on the key counts: together they type other characters. */
export const isAltShift = ({ altKey, shiftKey, code }: Key, key: string): boolean =>
  altKey && shiftKey && (code === `Key${key.toUpperCase()}` || code === `Digit${key}`);

/** Ctrl or Cmd with a letter. With Alt it types a character on many keyboards. */
export const isCommand = (event: Key, key: string | undefined): boolean =>
  (event.ctrlKey || event.metaKey) && !event.altKey && event.key.toLowerCase() === key;
