import type { ValidateMethod } from "korvessa-platform/methods/validated-method";
import { isFields } from "korvessa-platform/ejson";
import { ValidationError } from "korvessa-platform/errors";
import type { Schema } from "korvessa-platform/schema/schema";
import { AuthorizedMethod, type AuthorizedMethodOptions } from "./authorized-method";
import { CollectionNotHereError } from "./collection-of";
import unblocked from "./unblocked";

export type ValidatedMethodOptions<Argument, Result> = AuthorizedMethodOptions<Argument, Result> &
  Readonly<{
    /** Describes the argument; takes the place of `validate`. */
    schema?: (Argument extends object ? Schema<Argument> : never) | undefined;
    /** Fields that the schema does not know fall away, and types are converted, before the argument is checked. */
    isCleaned?: boolean | undefined;
    /** The method changes nothing, so its calls need no protection against being carried out twice. */
    isRead?: boolean | undefined;
    /** Each call takes the one before back, so two equal ones in quick succession are no double click. */
    isToggle?: boolean | undefined;
  }>;

/**
 * In characters. Schemas say what is less for a field of theirs; no text is longer, since what a member sends is
 * stored, and read by many.
 */
const LONGEST_TEXT = 100_000;

/** Where an argument holds a text that is too long. */
function longTextIn(value: unknown, path: readonly string[] = []): string | undefined {
  if (typeof value === "string") return value.length > LONGEST_TEXT ? path.join(".") : undefined;
  if (!Array.isArray(value) && !isFields(value)) return undefined;
  for (const [name, inner] of Object.entries(value)) {
    const found = longTextIn(inner, [...path, name]);
    if (found !== undefined) return found;
  }
  return undefined;
}

/** Refuses what a client sends with a text that is too long. */
export function requireShortTexts(value: unknown): void {
  const name = longTextIn(value);
  if (name !== undefined) throw new ValidationError([{ name, type: "maxString", max: LONGEST_TEXT }]);
}

/** Checks a method's argument by its schema. A cleaned one takes the place of what came, in the same object. */
export const checkedBy =
  (schema: Schema<object>, { isCleaned = false, removeEmptyStrings = true } = {}): ValidateMethod =>
  (argument) => {
    if (!isFields(argument))
      throw new ValidationError(
        [{ name: "", type: "expectedType", value: argument }],
        "An object is expected",
      );
    if (isCleaned) {
      const cleaned = schema.clean(argument, { removeEmptyStrings });
      for (const name of Object.keys(argument)) delete argument[name];
      Object.assign(argument, cleaned);
    }
    schema.validate(argument);
    requireShortTexts(argument);
  };

/**
 * A server method: what it is called with, who may call it, what it does. Both sides load it; a call runs it
 * first in the browser, as far as that has the collections, and then on the server, whose answer alone counts.
 */
export class ValidatedMethod<Argument = unknown, Result = unknown> extends AuthorizedMethod<
  Argument,
  Result
> {
  readonly isRead: boolean;
  readonly isToggle: boolean;

  constructor({
    schema,
    isCleaned,
    isRead,
    isToggle = false,
    mixins = [],
    ...options
  }: ValidatedMethodOptions<Argument, Result>) {
    const validate = schema ? checkedBy(schema, { isCleaned }) : options.validate;
    super({ ...options, validate, mixins: [...mixins, unblocked] });
    this.isRead = isRead ?? Boolean(options.enableCache);
    this.isToggle = isToggle;
    const { run } = this;
    this.run = function (...given) {
      try {
        return run.apply(this, given);
      } catch (error) {
        // A promise: the code of a collection is on the way.
        const isMissing = error instanceof CollectionNotHereError || error instanceof Promise;
        if (this.isSimulation && isMissing) return undefined;
        throw error;
      }
    };
  }
}
