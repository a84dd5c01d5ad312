import type { ListAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import { ATTRIBUTE_TYPE_DATE, ATTRIBUTE_TYPE_STRING } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILTER_TARGETS } from "korvessa-utilities/constants/filter-targets";
import { LIST_FILTER_TYPES } from "korvessa-utilities/constants/list-filter";

const { COMMUNITIES, MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** The text that is searched for everywhere finds names, so members need no filter for them. Saved filters do. */
const text = (name: string, label: string): ListAttribute => ({
  name,
  label,
  type: ATTRIBUTE_TYPE_STRING,
  filterType: LIST_FILTER_TYPES.STRING,
  isSortable: true,
  isAdminFilterable: true,
});

const start: ListAttribute = {
  name: "startsAt",
  label: "Start",
  type: ATTRIBUTE_TYPE_DATE,
  filterType: LIST_FILTER_TYPES.DATE,
  isSortable: true,
};

/** By which all records of a kind can be searched and sorted, whatever fields their community has added. */
const BUILT_IN: Readonly<Record<string, readonly ListAttribute[]>> = {
  [PEOPLE_PROFILES]: [
    text("lastName", "Last name"),
    text("firstName", "First name"),
    text("companyName", "Company"),
    text("title", "Job title"),
  ],
  [ORGANIZATIONS_PROFILES]: [text("name", "Name")],
  [MEETINGS]: [start, text("name", "Name")],
  [COMMUNITIES]: [text("name", "Name"), start],
};

/** The lists of these filters show other records than their own collection says. */
const BY_TARGET: Readonly<Record<string, readonly ListAttribute[]>> = {
  [FILTER_TARGETS.ADMINS]: [text("username", "User name")],
};

/** The attributes that a list's toolbar offers: those that the community has defined, and the built-in ones. */
export function withExtraAttributes(
  attributes: readonly ListAttribute[] = [],
  collectionName: string,
  filterTarget?: string,
): ListAttribute[] {
  const extra = BY_TARGET[filterTarget ?? ""] ?? BUILT_IN[collectionName] ?? [];
  const own = new Set(attributes.map(({ name }) => name));
  return [...extra.filter(({ name }) => !own.has(name)), ...attributes];
}
