import type { CollectionLoader } from "korvessa-platform/collection/registry";
import { CodeBundle } from "korvessa-utilities/common/code-bundle";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const programme = new CodeBundle(() => import("korvessa-collections/collections/programme"));
const others = new CodeBundle(() => import("korvessa-collections/collections"));

const PROGRAMME: ReadonlySet<string> = new Set([
  COLLECTIONS_NAMES.FILTERS,
  COLLECTIONS_NAMES.LABEL_SETS,
  COLLECTIONS_NAMES.LABELS,
  COLLECTIONS_NAMES.MEETINGS,
  COLLECTIONS_NAMES.MEETINGS_CALENDARS,
  COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS,
  COLLECTIONS_NAMES.MEETINGS_ROLES,
  COLLECTIONS_NAMES.MEETINGS_SEARCH,
  COLLECTIONS_NAMES.MEETINGS_TIME_SLOT_SETS,
  COLLECTIONS_NAMES.NOTES,
  COLLECTIONS_NAMES.ORGANIZATIONS,
  COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS,
  COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES,
  COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES_SEARCH,
  COLLECTIONS_NAMES.PROFILES_ATTRIBUTES,
  COLLECTIONS_NAMES.RESOURCES_LOCATIONS,
  COLLECTIONS_NAMES.RESOURCES_LOCATIONS_SEARCH,
]);

/** Fetches the code of collections that the page has not brought with it. */
export const bringCollection: CollectionLoader = (name) => (PROGRAMME.has(name) ? programme : others).bring();

/** Fetches all that is missing. A page does so when it has nothing else to do: actions may need any collection. */
export const bringAllCollections = async (): Promise<void> => others.bring();
