import { createContext, useContext, useEffect, useState } from "korvessa-vendor/react";

/** Is called when a note holds something that is not saved. What it answers is called when that is over. */
export const UnsavedNoteContext = createContext<() => () => void>(() => () => {});

/** Tells whoever shows a note that it holds something that is not saved. */
export function useHold(isUnsaved: boolean): void {
  const hold = useContext(UnsavedNoteContext);
  useEffect(() => (isUnsaved ? hold() : undefined), [isUnsaved, hold]);
}

/**
 * The text of a note that may be changed elsewhere too: by a colleague, or by the member in another window. It follows
 * what is stored, but what is being written stays. `keep` tells it the text that was saved.
 */
export function useNote(stored: string) {
  const [note, setNote] = useState(stored);
  const [last, setLast] = useState(stored);
  /** The text as it was last taken over or saved: what differs from it is being written. */
  const [kept, keep] = useState(stored);
  if (stored !== last) {
    setLast(stored);
    if (note === kept || note === stored) {
      setNote(stored);
      keep(stored);
    }
  }
  useHold(note !== kept);
  return { note, setNote, keep };
}
