import { storedValuesOf, table, type ValueOf } from "./table";

export const COMMUNITY_TYPES = table({
  EVENT: { value: "EVENT", name: "Event" },
  ACCOUNT_CONTAINER: { value: "ACCOUNT_CONTAINER", name: "Container" },
});
type CommunityTypeEntry = ValueOf<typeof COMMUNITY_TYPES>;
export type CommunityType = CommunityTypeEntry["value"];

export const ALL_COMMUNITY_TYPES_VALUES = storedValuesOf(COMMUNITY_TYPES);

type CommunityRecord = Readonly<{ isAccountContainer(): boolean; hasContainer(): boolean }>;

/**
 * The community types that may be chosen. An account has one container, so that type is offered only where
 * no community is at hand, for the container itself, and for an event that has none.
 */
export function getActiveCommunityTypesValues({
  community,
  editedCommunity,
}: {
  community?: CommunityRecord | null;
  editedCommunity?: CommunityRecord | null;
}): CommunityTypeEntry[] {
  const canBeContainer = editedCommunity
    ? editedCommunity.isAccountContainer() || !editedCommunity.hasContainer()
    : !community;
  return canBeContainer
    ? [COMMUNITY_TYPES.EVENT, COMMUNITY_TYPES.ACCOUNT_CONTAINER]
    : [COMMUNITY_TYPES.EVENT];
}
