import { type Fields, isFields } from "korvessa-platform/ejson";

/** A field's own value: what every object inherits, such as "constructor", is no field. */
export const fieldOf = (fields: Fields, name: string): unknown =>
  Object.hasOwn(fields, name) ? fields[name] : undefined;

export const isIndex = (name: string): boolean => /^\d+$/.test(name);

/** Hears through which element of which list a visit succeeded. */
export type Note = (list: string, index: number) => void;

/** Sees a value that stands at a path. Answering true ends the visit. */
export type Visitor = (value: unknown, note?: Note) => boolean;

/**
 * A dotted path into a document. Where it meets a list it goes on in each element that has fields, and in the
 * one that the path names by its number.
 */
export class Path {
  readonly names: readonly string[];

  /** The path without names is the value itself. */
  constructor(readonly text: string) {
    this.names = text === "" ? [] : text.split(".");
  }

  some(root: unknown, visit: Visitor, note?: Note): boolean {
    return this.#visit(root, 0, visit, note);
  }

  #visit(value: unknown, depth: number, visit: Visitor, note: Note | undefined): boolean {
    const name = this.names[depth];
    if (name === undefined) return visit(value, note);
    if (Array.isArray(value)) return this.#visitElements(value, name, depth, visit, note);
    return this.#visit(isFields(value) ? fieldOf(value, name) : undefined, depth + 1, visit, note);
  }

  #visitElements(
    list: readonly unknown[],
    name: string,
    depth: number,
    visit: Visitor,
    note: Note | undefined,
  ): boolean {
    if (
      isIndex(name) &&
      Number(name) < list.length &&
      this.#visit(list[Number(name)], depth + 1, visit, note)
    )
      return true;
    const index = list.findIndex((element) => isFields(element) && this.#visit(element, depth, visit, note));
    if (index !== -1) note?.(this.names.slice(0, depth).join("."), index);
    return index !== -1;
  }
}

/** The value at a path that leads through no list. */
export const valueAt = (root: unknown, path: Path): unknown =>
  path.names.reduce((value, name) => (isFields(value) ? fieldOf(value, name) : undefined), root);

/** The value at a path, where a list on the way gives the list of what its elements hold there. */
export function pluck(value: unknown, names: readonly string[]): unknown {
  const [name, ...inner] = names;
  if (name === undefined) return value;
  if (Array.isArray(value))
    return value.map((element) => pluck(element, names)).filter((found) => found !== undefined);
  return isFields(value) ? pluck(fieldOf(value, name), inner) : undefined;
}
