import { COLLECTIONS_NAMES } from "./collections-names";
import { table } from "./table";

export const ATTRIBUTE_TYPE_BOOLEAN = "Boolean";
export const ATTRIBUTE_TYPE_BOOLEAN_WITH_NULL = "BooleanWithNull";
export const ATTRIBUTE_TYPE_NUMBER = "Number";
export const ATTRIBUTE_TYPE_STRING = "String";
export const ATTRIBUTE_TYPE_PHONE_NUMBER = "PhoneNumber";
export const ATTRIBUTE_TYPE_DATE = "Date";
export const ATTRIBUTE_TYPE_INTEGER = "Integer";
export const ATTRIBUTE_TYPE_RICH_TEXT = "RichText";
export const ATTRIBUTE_TYPE_LABELS = "Labels";
export const ATTRIBUTE_TYPE_LINKS = "Links";
export const ATTRIBUTE_TYPE_RATING = "Rating";
export const ATTRIBUTE_TYPE_STRING_ARRAY = "String Array";

/** The types offered for new custom attributes, in the order of the offer. */
export const ATTRIBUTE_TYPES = table([
  ATTRIBUTE_TYPE_BOOLEAN,
  ATTRIBUTE_TYPE_NUMBER,
  ATTRIBUTE_TYPE_PHONE_NUMBER,
  ATTRIBUTE_TYPE_STRING,
  ATTRIBUTE_TYPE_INTEGER,
  ATTRIBUTE_TYPE_DATE,
  ATTRIBUTE_TYPE_RICH_TEXT,
  ATTRIBUTE_TYPE_LABELS,
  ATTRIBUTE_TYPE_LINKS,
  ATTRIBUTE_TYPE_RATING,
]);

export type AttributeType =
  | (typeof ATTRIBUTE_TYPES)[number]
  | typeof ATTRIBUTE_TYPE_BOOLEAN_WITH_NULL
  | typeof ATTRIBUTE_TYPE_STRING_ARRAY;

export const ATTRIBUTE_NUMBER_TYPES: readonly string[] = table([
  ATTRIBUTE_TYPE_INTEGER,
  ATTRIBUTE_TYPE_NUMBER,
  ATTRIBUTE_TYPE_RATING,
]);

/** The placeholders that the template of a link attribute may use. */
export const ATTRIBUTE_CONFIG = table({
  [ATTRIBUTE_TYPE_LINKS]: {
    personKeys: ["{personId}", "{personFullName}", "{personExternalId}", "{personMasterExternalId}"],
    ownerKeys: ["{parentId}", "{parentName}", "{parentExternalId}"],
  },
});

// Field names to which filters and attributes refer.
export const ATTRIBUTE_TYPE_LABELS_FIELD = "labelsIds";
export const ATTRIBUTE_TYPE_NAME = "name";
export const ATTRIBUTE_TYPE_ID_FIELD = "_id";
export const ATTRIBUTE_TYPE_PARENT_ID_FIELD = "parentId";
export const ATTRIBUTE_TYPE_ENABLED_FOR_WAIT_LIST = "enabledForWaitList";
export const ATTRIBUTE_TYPE_CHILDREN_OF_ID_FIELD = "childrenOfId";
export const ATTRIBUTE_TYPE_STARTS_AT_EVENTS = "startsAt";
export const ATTRIBUTE_TYPE_ENDS_AT_EVENTS = "endsAt";
export const ATTRIBUTE_COMPANY_NAME = "companyName";

/** The pseudo field of a filter term that searches every text field. */
export const SEARCH_ALL_FIELD = "searchAll";
export const SEARCH_CACHE_FIELD = "_searchCache";
export const SEARCH_CACHE_VALUE_FIELD = "_searchCache.value";
export const TEXT_FILTER_FIELDS: readonly string[] = table([SEARCH_ALL_FIELD, SEARCH_CACHE_VALUE_FIELD]);

/** The collections whose records carry custom attributes and labels. */
export const COLLECTION_NAMES = table([
  COLLECTIONS_NAMES.PEOPLE_PROFILES,
  COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES,
  COLLECTIONS_NAMES.MEETINGS,
  COLLECTIONS_NAMES.SURVEYS_ANSWERS,
]);
