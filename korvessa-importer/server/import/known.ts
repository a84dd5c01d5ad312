import type { LastImport } from "korvessa-collections/collections/data-import/last-imports";
import { digest } from "korvessa-importer/server/import/digest";
import { hasLeft, type List, statementsOf } from "korvessa-importer/server/import/last-import";
import { Sheet } from "korvessa-importer/server/import/sheet";
import { callsAsBefore, hasOtherStart, isOther, readWords } from "korvessa-importer/server/import/words";

/** How a list has called somebody or something. */
export type Note = Pick<LastImport, "_id" | "recordId" | "key" | "words" | "isOff">;

/**
 * Whom and what a list knew before the first of its rows is imported. What a row means is decided by that, and so it does not
 * matter in which order they stand.
 */
export class Known {
  readonly #notes = new Map<string, Note>();
  readonly #byWord = new Map<string, Note[]>();
  readonly #sheet: Sheet;
  /**
   * Whether an agenda has numbered its rows anew: the sessions of a name have other ids than before, and have changed them with
   * others. Then an id says nothing of sessions that share a name, as a workshop that is given twice: their start tells them apart.
   */
  readonly #hasNewNumbers: boolean;

  constructor(notes: readonly Note[] = [], sheet = new Sheet()) {
    this.#sheet = sheet;
    for (const note of notes) {
      this.#notes.set(note.key, note);
      for (const word of note.isOff ? [] : (note.words ?? []))
        this.#byWord.set(word, [...(this.#byWord.get(word) ?? []), note]);
    }
    this.#hasNewNumbers = notes.some((note) => this.#hasChanged(note));
  }

  static async read(list: List, sheet: Sheet): Promise<Known> {
    const notes: Note[] = [];
    for await (const some of statementsOf(list))
      for (const { _id, recordId, key, words, isOff } of some)
        notes.push({ _id, recordId, key, ...(words && { words }), ...(isOff && { isOff }) });
    return new Known(notes, sheet);
  }

  /** Whether the sessions of a name have changed an id with others. */
  #hasChanged({ key, words }: Note): boolean {
    const { name = "", start } = readWords(words);
    const present = this.#sheet.find(key);
    if (!start || (present && !isOther(present.words, words))) return false;
    const isOthers = present !== undefined || hasLeft({ key });
    return this.#sheet.by(name).some((call) => {
      const before = this.#notes.get(call.key);
      return readWords(before?.words).name !== name && (isOthers || before !== undefined);
    });
  }

  /** Whom or what it has called by an id, or by what stands for one. Of what is gone, an earlier version has kept digests of the ids. */
  at(key: string): Note | undefined {
    return this.#notes.get(key) ?? this.#notes.get(digest(key));
  }

  /** Whom or what it has called by a word. */
  by(word = ""): readonly Note[] {
    return this.#byWord.get(word) ?? [];
  }

  /** Whether words are those of somebody or something else than a note is about. */
  areOthers(words: readonly string[], note: Note): boolean {
    if (isOther(words, note.words)) return true;
    if (!this.#hasNewNumbers || !hasOtherStart(words, note.words)) return false;
    const { name = "" } = readWords(note.words);
    return Math.max(this.#sheet.by(name).length, this.by(name).length) > 1;
  }

  /** Whether words call somebody or something as a note does. */
  isSame(words: readonly string[], note: Note): boolean {
    return callsAsBefore(words, note.words) && !this.areOthers(words, note);
  }
}
