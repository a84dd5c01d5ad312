import type { AutoValueContext, FieldOptions } from "korvessa-platform/schema/schema";

/** Empties a setting when another one, written with it, puts it out of use. Declared after the other one. */
export const unusedWhen = (
  otherField: string,
  isUnused: (value: unknown) => boolean,
  { isList = false }: Readonly<{ isList?: boolean }> = {},
) =>
  ({
    autoValue: ({ isSet, isModifier, sibling, unset }: AutoValueContext): null | unknown[] | undefined => {
      const other = sibling(otherField);
      if (!isSet || !other.isSet || !isUnused(other.value)) return undefined;
      // An update has to empty what is stored already.
      if (isModifier) return isList ? [] : null;
      unset();
      return undefined;
    },
  }) satisfies FieldOptions;
