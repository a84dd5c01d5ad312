import type { Imported, Kind } from "korvessa-importer/server/import/context";
import type { Entry } from "korvessa-importer/server/import/entries";
import { keyOf } from "korvessa-importer/server/import/last-import";
import { addressIn, namesIn, wordsIn } from "korvessa-importer/server/import/words";
import type { Row } from "korvessa-importer/server/import/row";
import type { Fields } from "korvessa-platform/ejson";
import { othersTurn } from "korvessa-platform/turns";
import { attempt } from "korvessa-vendor/lodash";

/** How a valid row calls somebody or something. */
export type Call = Readonly<{ key: string; words: readonly string[]; row: Row }>;

type Reading = Readonly<{
  read: (record: Fields) => Row;
  kind: Kind;
  collectionName: Imported;
  /** Whether it names all whom it knows: a feed can tell only of what has changed. */
  isWhole: boolean;
}>;

/** So many records are read at a stretch. */
const AT_ONCE = 100;

/** Whom and what a list names now. */
export class Sheet {
  readonly isWhole: boolean;
  readonly #calls = new Map<string, Call>();
  readonly #byWord = new Map<string, Call[]>();
  readonly #shared = new Set<string>();
  readonly #rows = new Map<Fields, Row>();
  readonly #off = new Map<string, readonly string[]>();

  constructor(isWhole = false) {
    this.isWhole = isWhole;
  }

  static async read(
    entries: readonly Entry[],
    { read, kind, collectionName, isWhole }: Reading,
  ): Promise<Sheet> {
    const sheet = new Sheet(isWhole);
    const names = new Map<string, string>();
    for (const [index, { record }] of entries.entries()) {
      if (index % AT_ONCE === 0) await othersTurn();
      const row = attempt(read, record);
      if (row instanceof Error) continue;
      sheet.#rows.set(record, row);
      const email = kind === "people" ? addressIn(row) : undefined;
      const name = namesIn(row).names.join(" ");
      if (email && (names.get(email) ?? name) !== name) sheet.#shared.add(email);
      if (email) names.set(email, name);
    }
    for (const [index, { record, fate }] of entries.entries()) {
      if (index % AT_ONCE === 0) await othersTurn();
      const row = sheet.#rows.get(record);
      if (!row) continue;
      const key = keyOf(row, { collectionName, kind, sheet });
      if (fate === "import") sheet.#add({ key, words: wordsIn(row, kind), row });
      if (fate === "remove") sheet.#off.set(key, wordsIn(row, kind));
    }
    return sheet;
  }

  #add(call: Call): void {
    if (!call.key || this.#calls.has(call.key)) return;
    this.#calls.set(call.key, call);
    for (const word of call.words) {
      const calls = this.#byWord.get(word) ?? [];
      calls.push(call);
      this.#byWord.set(word, calls);
    }
  }

  calls(): Iterable<Call> {
    return this.#calls.values();
  }

  /** A record as it was read, unless it could not be. */
  rowOf(record: Fields): Row | undefined {
    return this.#rows.get(record);
  }

  find(key: string): Call | undefined {
    return this.#calls.get(key);
  }

  has(key: string): boolean {
    return this.#calls.has(key);
  }

  /** Whether it takes out what it knows by a key, and no other row keeps it. */
  callsOff(key: string): boolean {
    return this.#off.has(key) && !this.has(key);
  }

  /** How a row calls whom or what it takes out. */
  wordsOff(key: string): readonly string[] | undefined {
    return this.#off.get(key);
  }

  /** The rows that call somebody or something by a word. */
  by(word: string): readonly Call[] {
    return this.#byWord.get(word) ?? [];
  }

  /** Whether rows name several people with one address. */
  isShared(address: string): boolean {
    return this.#shared.has(address);
  }
}
