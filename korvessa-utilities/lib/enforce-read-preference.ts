/*
 * Sets on cursors from which members of the store they may be read. Cursors given directly are
 * changed in place and returned; a function is wrapped, and its cursors are changed at each call.
 */
import type { Cursor } from "korvessa-platform/collection/cursor";
import { READ_PREFERENCES, type ReadPreference } from "korvessa-platform/collection/table";
import { ValidationError } from "korvessa-platform/errors";
import { isCursor } from "korvessa-utilities/lib/cursor-utils";

type Cursors = Cursor<unknown> | readonly Cursor<unknown>[];
type Body = (...given: never[]) => Cursors;

function setPreference(cursors: readonly unknown[], preference: ReadPreference): void {
  // `every` is true for an empty list, so the length needs its own check. All checks precede the
  // loop: one bad cursor leaves the others unchanged.
  if (cursors.length === 0 || !cursors.every(isCursor)) throw new Error("Invalid cursor(s)");
  if (cursors.some(({ wasRead }) => wasRead))
    throw new Error("Read preference cannot be set on an accessed cursor");
  for (const cursor of cursors) cursor.readFrom(preference);
}

/**
 * Lets replicas of the store answer heavy reads. Takes a cursor, several, or a function that returns them, such as
 * a publication's body; that one then returns a list.
 */
export function enforceReadPreference<Given extends Body>(
  target: Given,
  preference?: ReadPreference,
): (...given: Parameters<Given>) => readonly Cursor<unknown>[];
export function enforceReadPreference<Given extends Cursors>(
  target: Given,
  preference?: ReadPreference,
): Given;
export function enforceReadPreference(
  target: unknown,
  preference: ReadPreference = "secondaryPreferred",
): unknown {
  if (!READ_PREFERENCES.includes(preference))
    throw new ValidationError([{ name: "readPreference", type: "notAllowed", value: preference }]);
  if (typeof target === "function")
    return function (this: unknown, ...given: unknown[]) {
      // `this` is handed on, so a publication's body still finds its context. A wrong preference
      // throws when wrapping, wrong cursors only here, at the call.
      const returned: unknown = Reflect.apply(target, this, given);
      const cursors = Array.isArray(returned) ? returned : [returned];
      setPreference(cursors, preference);
      return cursors;
    };
  // Any array passes this check; its members are examined in `setPreference`.
  if (!Array.isArray(target) && !isCursor(target))
    throw new Error("enforceReadPreference received invalid arguments");
  setPreference(Array.isArray(target) ? target : [target], preference);
  return target;
}
