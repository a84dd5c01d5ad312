import { createHash } from "node:crypto";
import type { Row, SqlValue } from "korvessa-platform/store/engine";
import { type Dependence, type Trait, concerns } from "korvessa-platform/store/postgres/traits";

/** In characters: what is read lately by one process, most of it within a few seconds. */
const LARGEST = 48_000_000;
const LARGEST_ANSWER = 100_000;
/** What an answer takes beside its texts, and once more for each list of traits on which it depends. */
const OVERHEAD = 300;

/** The question for a document. */
export const nameOf = (collection: string, id: string): string => `${collection} ${id}`;

/** In characters. */
const LONGEST_QUESTION = 1000;

/**
 * A question as a map keeps it: one for a thousand ids would take up more than its answer, and a map compares very long texts
 * of one length one by one.
 */
export const questionFor = (text: string): string =>
  text.length > LONGEST_QUESTION ? createHash("sha256").update(text).digest("base64") : text;

/** Where a document is read: the statement without the id, and the id as it stands in the row's third place. */
export type Source = Readonly<{ select: string; id: SqlValue }>;

/** What the database has answered to a question, and on what that depends. */
export type Answered = Readonly<{
  question: string;
  rows: readonly Row[];
  /** Only so many rows were asked for, and there may be more. */
  limit?: number | undefined;
  dependence: Dependence;
  /** With it a document can be read anew before somebody misses it. */
  source?: Source | undefined;
}>;

type Answer = Answered & Readonly<{ size: number; traits: readonly Trait[] }>;

const sizeOf = (rows: readonly Row[], dependence: Dependence): number =>
  rows
    .flat()
    .reduce<number>((size, value) => size + String(value).length, OVERHEAD * (1 + dependence.length));

/**
 * What the database has lately answered to this process, by question. Whoever changes one of its documents has an answer
 * dropped: this process at once, others as soon as their change is heard of.
 */
export class QueryCache {
  readonly #answers = new Map<string, Answer>();
  /** The questions that only changes with a trait concern. */
  readonly #byTrait = new Map<Trait, Set<string>>();
  #size = 0;

  find(question: string): Answer | undefined {
    return this.#answers.get(question);
  }

  keep(answered: Answered): void {
    const { question, rows, dependence } = answered;
    const size = sizeOf(rows, dependence);
    if (size > LARGEST_ANSWER) return;
    this.#drop(question);
    const traits = dependence.map((needed) => this.#rarest(needed));
    for (const trait of traits) this.#questionsWith(trait).add(question);
    this.#answers.set(question, { ...answered, size, traits });
    this.#size += size;
    // The oldest come first.
    for (const [old] of this.#answers) {
      if (this.#size <= LARGEST) break;
      this.#drop(old);
    }
  }

  #questionsWith(trait: Trait): Set<string> {
    let questions = this.#byTrait.get(trait);
    if (!questions) this.#byTrait.set(trait, (questions = new Set()));
    return questions;
  }

  /** The trait that the fewest others wait for. */
  #rarest(traits: readonly Trait[]): Trait {
    let [best = 0] = traits;
    const count = (trait: Trait) => this.#byTrait.get(trait)?.size ?? 0;
    for (const trait of traits) if (count(trait) <= count(best)) best = trait;
    return best;
  }

  #drop(question: string): void {
    const answer = this.#answers.get(question);
    if (!answer) return;
    this.#answers.delete(question);
    this.#size -= answer.size;
    for (const trait of answer.traits) {
      const questions = this.#byTrait.get(trait);
      questions?.delete(question);
      if (questions?.size === 0) this.#byTrait.delete(trait);
    }
  }

  /**
   * Documents with these traits have changed. Answers what it drops: all that this concerns and for which no new rows are
   * known.
   */
  forget(
    traits: ReadonlySet<Trait>,
    newRows?: (old: Answered) => readonly Row[] | undefined,
  ): readonly Answered[] {
    const dropped: Answered[] = [];
    for (const trait of traits)
      for (const question of this.#byTrait.get(trait) ?? []) {
        const answer = this.#answers.get(question);
        if (!answer || !concerns(traits, answer.dependence)) continue;
        const rows = newRows?.(answer);
        if (rows) this.#renew(answer, rows);
        else {
          this.#drop(question);
          dropped.push(answer);
        }
      }
    return dropped;
  }

  #renew(answer: Answer, rows: readonly Row[]): void {
    const size = sizeOf(rows, answer.dependence);
    this.#size += size - answer.size;
    this.#answers.delete(answer.question);
    this.#answers.set(answer.question, { ...answer, rows, size });
  }

  clear(): void {
    this.#answers.clear();
    this.#byTrait.clear();
    this.#size = 0;
  }
}
