import { getCollection } from "korvessa-platform/collection/registry";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CONFIGS } from "korvessa-utilities/constants/system-pages";

/** The app leads to these pages however an address writes them. */
const firstPart = (path: string): string => (path.split("/").find(Boolean) ?? "").toLowerCase();

/** With what the addresses of the pages begin that every event has. */
const PLACES: ReadonlySet<string> = new Set(
  [...Object.values(APP_PATHS), ...Object.values(CONFIGS).map(({ route }) => route)].map(firstPart),
);

/** Whether an address may lead to a page of an event. Whether there is such a person or session only its readers learn. */
export const isKnownPlace = (communityId: string, path: string): boolean =>
  PLACES.has(firstPart(path)) ||
  getCollection(COLLECTIONS_NAMES.PAGE_ROUTES).findOne({ communityId, route: path }) !== undefined;
