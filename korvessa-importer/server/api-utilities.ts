import { type Fields, isFields } from "korvessa-platform/ejson";
import { isEmpty, mapValues } from "korvessa-vendor/lodash";

/** The same fields, of which those that are given in several languages hold what is said in this one. */
export const pullObjectParam = (
  object: Readonly<Fields> | null | undefined,
  language: string,
): Fields | undefined =>
  isEmpty(object)
    ? undefined
    : mapValues(object, (value) =>
        isFields(value) && Object.hasOwn(value, language) ? value[language] : value,
      );
