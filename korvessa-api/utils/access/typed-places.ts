import type { Selector } from "korvessa-platform/documents/types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { valuesNamedIn } from "./named-values";
import { SharedAnswer } from "./shared-answer";
import { textsOf, type Viewer } from "./viewer";

const { MEETINGS, RESOURCES_LOCATIONS } = COLLECTIONS_NAMES;

/** The places that stand in no list, because somebody has typed their name for a meeting. */
const typedPlaces = new SharedAnswer((communityId: string) =>
  textsOf(RESOURCES_LOCATIONS, { communityId, isManaged: false }, "_id"),
);

const typedForSessions = new SharedAnswer((communityId: string) => {
  const typed = typedPlaces.of(communityId);
  const sessions = { communityId, isPrivate: { $ne: true }, locationId: { $in: typed } };
  return typed.length > 0 ? textsOf(MEETINGS, sessions, "locationId") : [];
});

/** All places but those that were typed for private meetings: these may say where somebody stays. */
export function openPlaces({ communityId }: Viewer): Selector {
  const listed = { isManaged: { $ne: false } };
  const ofSessions = communityId ? typedForSessions.of(communityId) : [];
  return ofSessions.length > 0 ? { $or: [listed, { _id: { $in: ofSessions } }] } : listed;
}

/** Of the places that are asked for those that were typed for the viewer's own private meetings. */
export function ownTypedPlaces({ communityId, meetingsIds }: Viewer, asked: Selector): Selector | undefined {
  const typed = communityId ? typedPlaces.of(communityId) : [];
  const named = valuesNamedIn(asked, "_id")?.filter((id) => typed.includes(id)) ?? [];
  if (named.length === 0) return undefined;
  const ids = textsOf(MEETINGS, { _id: { $in: meetingsIds }, locationId: { $in: named } }, "locationId");
  return ids.length > 0 ? { _id: { $in: ids } } : undefined;
}
