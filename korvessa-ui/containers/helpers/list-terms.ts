import { findCollection } from "korvessa-platform/collection/registry";
import type { Props } from "korvessa-ui/containers/helpers/container";
import { memberOf } from "korvessa-utilities/common/operation";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { omitBy } from "korvessa-vendor/lodash";

/** What a list keeps in the store: how it is searched and sorted, and which page is open. */
export type ListProps = Readonly<{
  searchBy?: unknown;
  sortBy?: unknown;
  limit?: number | undefined;
  skip?: number | undefined;
}>;

/** Absent terms are left out: equal questions must look equal. */
export const present = (terms: Props): Props => omitBy(terms, (value) => value === undefined);

const DIRECTORIES: ReadonlySet<string> = new Set([
  COLLECTIONS_NAMES.PEOPLE_PROFILES,
  COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES,
]);

/** Who sorts people by company wants to see companies. Of these lists most would else begin with pages of blanks. */
export const leavesOutBlanks = (collection: CollectionName): boolean => DIRECTORIES.has(collection);

/** Nobody disappears because they have a first name only. */
const NAMES: ReadonlySet<unknown> = new Set(["firstName", "lastName", "name"]);

/** Records keep all labels in one field: under the name of a set every one of them is blank. */
const isLabelSet = (field: unknown): boolean =>
  typeof field === "string" &&
  findCollection(COLLECTIONS_NAMES.LABEL_SETS)?.findOne({ key: field }) !== undefined;

/** The terms that leave out records which are blank where the list is sorted. */
export function blankTerms({ sortBy }: ListProps): object {
  const fields = (Array.isArray(sortBy) ? sortBy : [])
    .map((entry) => memberOf(entry, "field"))
    .filter((field) => !NAMES.has(field) && !isLabelSet(field));
  return fields.length > 0 ? { excludeBlank: fields } : {};
}
