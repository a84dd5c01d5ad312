import type { LastImport } from "korvessa-collections/collections/data-import/last-imports";
import { digest } from "korvessa-importer/server/import/digest";
import { hasLeft, type List, statementsOf } from "korvessa-importer/server/import/last-import";
import { Sheet } from "korvessa-importer/server/import/sheet";
import { callsAsBefore, hasOtherStart, isOther, readWords } from "korvessa-importer/server/import/words";
import { pick } from "korvessa-vendor/lodash";

/** How a list has called somebody or something. */
export type Note = Pick<LastImport, "_id" | "recordId" | "key" | "words" | "isOff" | "isMissing">;

/**
 * Whom and what a list knew before the first of its rows is imported. What a row means is decided by that, and so it does not
 * matter in which order they stand.
 */
export class Known {
  readonly #notes = new Map<string, Note>();
  readonly #byWord = new Map<string, Note[]>();
  readonly #sheet: Sheet;
  /**
   * Whether an agenda has numbered its rows anew: sessions have changed their ids with others. Then an id says nothing of sessions
   * that share a name, as a workshop that is given twice: their start tells them apart.
   */
  readonly hasNewNumbers: boolean;

  constructor(notes: readonly Note[] = [], sheet = new Sheet()) {
    this.#sheet = sheet;
    for (const note of notes) {
      this.#notes.set(note.key, note);
      for (const word of note.isOff ? [] : (note.words ?? [])) {
        const others = this.#byWord.get(word);
        if (others) others.push(note);
        else this.#byWord.set(word, [note]);
      }
    }
    this.hasNewNumbers = notes.some((note) => this.#hasChanged(note));
  }

  static of(list: List, sheet: Sheet): Known {
    const fields = ["_id", "recordId", "key", "words", "isOff", "isMissing"] as const;
    return new Known(
      statementsOf(list).map((note) => pick(note, fields)),
      sheet,
    );
  }

  /** Whether a session, known by its name and start or by a name of its own, has changed its id with another. */
  #hasChanged({ key, words }: Note): boolean {
    const { name = "", start } = readWords(words);
    const present = this.#sheet.find(key);
    if (!start || (present && !isOther(present.words, words))) return false;
    const calls = this.#sheet.by(name);
    const isAlone = calls.length === 1 && this.by(name).length === 1;
    const isOthers = hasLeft({ key }) || this.by(readWords(present?.words).name).length > 0;
    return calls.some((call) => {
      const before = this.#notes.get(call.key);
      const was = readWords(before?.words);
      const isNew = was.name !== name || was.start !== start;
      return isNew && (isAlone || call.words.includes(start)) && (isOthers || before !== undefined);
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
    if (!this.hasNewNumbers || !hasOtherStart(words, note.words)) return false;
    const { name = "" } = readWords(note.words);
    return Math.max(this.#sheet.by(name).length, this.by(name).length) > 1;
  }

  /** Whether words call somebody or something as a note does. */
  isSame(words: readonly string[], note: Note): boolean {
    return callsAsBefore(words, note.words) && !this.areOthers(words, note);
  }
}
