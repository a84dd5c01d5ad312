import { encodePairs } from "korvessa-importer/server/adapters/common/request";

/** A form as the body of a request with the type "application/x-www-form-urlencoded". */
export const getBodyString = encodePairs;

/** Every column, without a value. Spread first into a record, it has them all, whatever the outside system left out. */
export const getDefaultFields = (names: readonly string[]): Record<string, null> =>
  Object.fromEntries(names.map((name) => [name, null]));
