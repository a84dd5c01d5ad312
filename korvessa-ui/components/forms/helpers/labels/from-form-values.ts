import { memberOf, textOf } from "korvessa-utilities/common/operation";

/** The ids of the stored labels that a form holds as they are: one or a list for each label set. */
export const existingLabelIds = (values: object): string[] =>
  Object.values(values)
    .flat()
    .flatMap((entry: unknown) => (memberOf(entry, "isUpdated") ? [] : textOf(entry, "key") || []));
