import { SEARCH_ALL_FIELD } from "korvessa-utilities/constants/attribute-types";

type Entry = Readonly<{ fieldKey?: string | null | undefined; value?: unknown }>;

/** The filter entry that searches all texts. */
export const findSearchAllTerm = <Filter extends Entry>(
  searchBy: readonly Filter[] = [],
): Filter | undefined => searchBy.find(({ fieldKey }) => fieldKey === SEARCH_ALL_FIELD);

/** What is searched for in all texts. */
export const findSearchAllValue = <Value>(
  searchBy?: readonly Readonly<{ fieldKey?: string | null | undefined; value?: Value }>[],
): Value | undefined => findSearchAllTerm(searchBy)?.value;
