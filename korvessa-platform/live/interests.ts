import { givenIds } from "korvessa-platform/documents/is-document";
import type { Document, Selector } from "korvessa-platform/documents/types";

/** A text that a document must hold at a path. */
type Term = Readonly<{ path: string; value: string }>;

/** Of these terms every matching document has at least one. */
export type Cover = readonly Term[];

type Weigh = (cover: Cover) => number;

const isObject = (value: unknown): value is Readonly<Record<string, unknown>> =>
  typeof value === "object" && value !== null && !Array.isArray(value);

const areTexts = (values: unknown): values is readonly string[] =>
  Array.isArray(values) && values.every((value) => typeof value === "string");

function* coversOfCondition(path: string, condition: unknown, weigh: Weigh): Generator<Cover> {
  const isId = path === "_id";
  if (isId && givenIds([condition]).length === 0) yield [];
  if (typeof condition === "string") yield [{ path, value: condition }];
  if (!isObject(condition)) return;
  const { $eq, $all, $elemMatch } = condition;
  const $in = isId && Array.isArray(condition["$in"]) ? givenIds(condition["$in"]) : condition["$in"];
  if (typeof $eq === "string") yield [{ path, value: $eq }];
  if (areTexts($in)) yield $in.map((value) => ({ path, value }));
  if (areTexts($all)) for (const value of $all) yield [{ path, value }];
  if (!isObject($elemMatch)) return;
  if (Object.keys($elemMatch).some((name) => name.startsWith("$") && name !== "$and" && name !== "$or"))
    yield* coversOfCondition(path, $elemMatch, weigh);
  else yield* coversOf($elemMatch, weigh, `${path}.`);
}

export function* coversOf(selector: Selector, weigh: Weigh, prefix = ""): Generator<Cover> {
  for (const [name, condition] of Object.entries(selector)) {
    if (!name.startsWith("$")) yield* coversOfCondition(prefix + name, condition, weigh);
    else if (Array.isArray(condition) && condition.every(isObject)) {
      if (name === "$and") for (const part of condition) yield* coversOf(part, weigh, prefix);
      if (name === "$or") {
        const covers = condition.map((part) => lightest(coversOf(part, weigh, prefix), weigh));
        if (covers.every((cover) => cover !== undefined)) yield covers.flat();
      }
    }
  }
}

function lightest(covers: Iterable<Cover>, weigh: Weigh): Cover | undefined {
  let best: Cover | undefined;
  let least = Infinity;
  for (const cover of covers) {
    const weight = weigh(cover);
    // The later of equals: selectors name the community first and what is special last.
    if (weight > least) continue;
    best = cover;
    least = weight;
  }
  return best;
}

/** All texts at a dotted path, through lists as well. */
export function visitTexts(
  value: unknown,
  path: readonly string[],
  depth: number,
  visit: (text: string) => void,
): void {
  if (Array.isArray(value)) {
    for (const element of value) visitTexts(element, path, depth, visit);
    const place = path[depth];
    if (place !== undefined && /^\d+$/.test(place)) visitTexts(value[Number(place)], path, depth + 1, visit);
    return;
  }
  const name = path[depth];
  if (name === undefined) {
    if (typeof value === "string") visit(value);
  } else if (isObject(value) && Object.hasOwn(value, name)) visitTexts(value[name], path, depth + 1, visit);
}

/**
 * Finds those whose selector a document may match, without asking the others. Each selector waits under the
 * value that it names and that the fewest others wait under, so that the queries of ten thousand people in one
 * event part by person, and nobody has to say which fields are rare.
 */
export class Interests<Owner> {
  readonly #paths = new Map<string, { segments: readonly string[]; owners: Map<string, Set<Owner>> }>();
  readonly #others = new Set<Owner>();
  readonly #covers = new Map<Owner, Cover>();

  /** Each owner has one selector. */
  add(selector: Selector, owner: Owner): void {
    const weigh: Weigh = (cover) =>
      cover.reduce(
        (sum, { path, value }) => sum + 1 + (this.#paths.get(path)?.owners.get(value)?.size ?? 0),
        0,
      );
    const cover = lightest(coversOf(selector, weigh), weigh);
    if (!cover) {
      this.#others.add(owner);
      return;
    }
    this.#covers.set(owner, cover);
    for (const term of cover) this.#ownersOf(term).add(owner);
  }

  remove(owner: Owner): void {
    this.#others.delete(owner);
    for (const term of this.#covers.get(owner) ?? []) this.#withdraw(term, owner);
    this.#covers.delete(owner);
  }

  /** Calls back for everybody who may care, some of them more than once. */
  visit(document: Document, visitor: (owner: Owner) => void): void {
    this.#others.forEach(visitor);
    for (const { segments, owners } of this.#paths.values())
      visitTexts(document, segments, 0, (text) => owners.get(text)?.forEach(visitor));
  }

  #ownersOf({ path, value }: Term): Set<Owner> {
    let at = this.#paths.get(path);
    if (!at) this.#paths.set(path, (at = { segments: path.split("."), owners: new Map() }));
    let owners = at.owners.get(value);
    if (!owners) at.owners.set(value, (owners = new Set()));
    return owners;
  }

  #withdraw({ path, value }: Term, owner: Owner): void {
    const at = this.#paths.get(path);
    const owners = at?.owners.get(value);
    owners?.delete(owner);
    if (owners?.size === 0) at?.owners.delete(value);
    if (at?.owners.size === 0) this.#paths.delete(path);
  }
}
