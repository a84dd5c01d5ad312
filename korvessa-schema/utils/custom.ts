import type { FieldOptions, Given } from "korvessa-platform/schema/schema";
import { Id } from "korvessa-platform/schema/schema";
import { randomId as newId } from "korvessa-platform/random";

/** Each rule is an option of its own, so several can be spread into one field and all of them hold. */

const hasValue = ({ value }: Given): boolean => value !== undefined && value !== null;

/** Accepted and checked, seen by the automatic values of fields declared before it and by hooks, never stored. */
export const virtual = () => ({ virtual: true }) as const;

/** Required unless the field beside it has a value. */
export const requiredWhenUnset = (otherField: string) =>
  ({ optional: ({ sibling }) => hasValue(sibling(otherField)) }) satisfies FieldOptions;

/** Refused when one of the fields beside it has a value too. */
export const exclusiveWith = (...otherFields: readonly string[]) => ({ exclusiveWith: otherFields }) as const;

/** A date that may not lie before the one beside it. */
export const mustComeAfter = (otherField: string) => ({ mustComeAfter: otherField }) as const;

/** Keeps the value that the document was created with: an update leaves it out. */
export const readOnly = () => ({ readOnly: true }) as const;

/** The id of an item in a list; a new item gets one. */
export const randomId = () =>
  ({ ...Id, autoValue: ({ isSet }) => (isSet ? undefined : newId()) }) satisfies FieldOptions;
