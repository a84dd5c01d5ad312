import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Notes whether a map shows the location. It stays as old as it is. */
export function setLocationMapped(location: Selector | string, isMapped: boolean): void {
  getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS).update(
    location,
    { $set: { isMapped } },
    { noHooks: true },
  );
}
