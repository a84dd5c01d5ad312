/** A member of something whose type belongs to a layer above this one. */
export const memberOf = (owner: unknown, name: string): unknown =>
  owner === null || owner === undefined ? undefined : Reflect.get(Object(owner), name);

export function textOf(owner: unknown, name: string): string | undefined {
  const value = memberOf(owner, name);
  return typeof value === "string" ? value : undefined;
}

/** Calls an operation that a record or a collection has from a layer above this one. */
export function callOperation(owner: unknown, name: string, ...parameters: unknown[]): unknown {
  const operation = memberOf(owner, name);
  if (typeof operation !== "function") throw new TypeError(`The operation "${name}" is missing`);
  return Reflect.apply(operation, owner, parameters);
}

/** The elements of a list that something may have under this name. */
export function membersOf(owner: unknown, name: string): readonly unknown[] {
  const members = memberOf(owner, name);
  return Array.isArray(members) ? members : [];
}

/** The texts in a list that comes from outside. What is no list has none. */
export const textsIn = (list: unknown): string[] =>
  Array.isArray(list) ? list.filter((element) => typeof element === "string") : [];
