import { forgetDraft, readDraft, writeDraft } from "korvessa-ui/composers/with-redux-form/keep-draft";
import { textOf } from "korvessa-utilities/common/operation";
import { createContext, useContext, useEffect, useRef, useState } from "korvessa-vendor/react";

/** Is called when a note holds something that is not saved. What it answers is called when that is over. */
export const UnsavedNoteContext = createContext<() => () => void>(() => () => {});

/** Tells whoever shows a note that it holds something that is not saved. */
export function useHold(isUnsaved: boolean): void {
  const hold = useContext(UnsavedNoteContext);
  useEffect(() => (isUnsaved ? hold() : undefined), [isUnsaved, hold]);
}

type Options = Readonly<{
  /** Under it the text is found again after the page was left. */
  name: string;
  stored: string;
  /** Sends the text, and calls back when it is saved. */
  save: (note: string, onDone: () => void) => void;
}>;

/** A text, and the stored one from which it was written. */
type Written = Readonly<{ note: string; base: string }>;

function begin({ name, stored }: Options): Written {
  const draft = readDraft(name);
  const [note, base] = [textOf(draft, "note"), textOf(draft, "base")];
  // It is stored without the spaces around it.
  if (note !== undefined && base !== undefined && note.trim() !== stored.trim()) return { note, base };
  forgetDraft(name);
  return { note: stored, base: stored };
}

/**
 * A note that may be changed elsewhere too: by a colleague, or by the member on another device. It follows what is stored,
 * but what is being written stays. Then `elsewhere` is what would be lost when it is saved.
 */
export function useNote(options: Options) {
  const { name, stored, save } = options;
  const [{ note, base }, write] = useState(() => begin(options));
  const [last, setLast] = useState(stored);
  const [sent, setSent] = useState<string>();
  const isWritten = note !== base;
  if (stored !== last) {
    setLast(stored);
    if (!isWritten || note === stored) write({ note: stored, base: stored });
  }
  const known = [note, base, sent].map((text) => text?.trim());
  const elsewhere = isWritten && !known.includes(stored.trim()) ? stored : "";
  const wasWrittenRef = useRef(false);
  useEffect(() => {
    if (isWritten) writeDraft(name, { note, base });
    else if (wasWrittenRef.current) forgetDraft(name);
    wasWrittenRef.current = isWritten;
  }, [name, note, base, isWritten]);
  useHold(isWritten);
  return {
    note,
    setNote: (text: string): void => write({ note: text, base }),
    onSave: (): void => {
      setSent(note);
      save(note, () => write((now) => ({ ...now, base: note })));
    },
    /** Goes on with what was last typed and not saved, be it in another form for the same note. */
    resume: (): void => {
      if (!isWritten || readDraft(name)) write(begin(options));
    },
    /** It holds something that nobody has tried to save. */
    isUnsaved: isWritten && note !== sent,
    elsewhere,
    onTake: (): void => write({ note: `${note}\n\n${elsewhere}`, base: elsewhere }),
  };
}
