import type { Selector } from "korvessa-platform/documents/types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { difference } from "korvessa-vendor/lodash";
import { SharedAnswer } from "./shared-answer";
import { textsOf, type Viewer } from "./viewer";

const { MAPS_FEATURES, MEETINGS, ORGANIZATIONS_PROFILES, RESOURCES_LOCATIONS } = COLLECTIONS_NAMES;

/** The places that stand in no list, because somebody has typed their name, or an import has brought it. */
const typedPlaces = new SharedAnswer((communityId: string) =>
  textsOf(RESOURCES_LOCATIONS, { communityId, isManaged: false }, "_id"),
);

/** Those of them where everybody finds a session or an exhibitor, or that a map shows. */
const typedForAll = new SharedAnswer((communityId: string) => {
  const typed = typedPlaces.of(communityId);
  if (typed.length === 0) return [];
  const there = { communityId, locationId: { $in: typed } };
  return [
    ...textsOf(MEETINGS, { ...there, isPrivate: { $ne: true } }, "locationId"),
    ...textsOf(ORGANIZATIONS_PROFILES, there, "locationId"),
    ...textsOf(MAPS_FEATURES, there, "locationId"),
  ];
});

const hasPrivatePlaces = new SharedAnswer(
  (communityId: string) => difference(typedPlaces.of(communityId), typedForAll.of(communityId)).length > 0,
);

/** All places but those that were typed for private meetings: these may say where somebody stays. */
export function openPlaces({ communityId }: Pick<Viewer, "communityId">): Selector {
  if (!communityId || !hasPrivatePlaces.of(communityId)) return {};
  return { $or: [{ isManaged: { $ne: false } }, { _id: { $in: typedForAll.of(communityId) } }] };
}

type Agenda = Readonly<{ communityId: string; meetingsIds: readonly string[] }>;

const typedForMeetings = new SharedAnswer(({ communityId, meetingsIds }: Agenda) => {
  const typed = typedPlaces.of(communityId);
  const there = { _id: { $in: meetingsIds }, isPrivate: true, locationId: { $in: typed } };
  return typed.length > 0 ? textsOf(MEETINGS, there, "locationId") : [];
});

/** The places that were typed for the viewer's own private meetings. */
export function ownTypedPlaces({ communityId, meetingsIds }: Viewer): Selector | undefined {
  const ids = communityId && meetingsIds.length > 0 ? typedForMeetings.of({ communityId, meetingsIds }) : [];
  return ids.length > 0 ? { _id: { $in: ids } } : undefined;
}
