import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import type { CreatorContext } from "korvessa-collections/collections/communities/data-creators/creator";
import type Community from "korvessa-collections/models/communities/community";
import type Image from "korvessa-collections/models/image";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { omitBy } from "korvessa-vendor/lodash";

/** The ids of copies by those of their originals. */
export type CopiedIds = Readonly<Record<string, string>>;

/** A copy has a history of its own, and nothing in it names people of the event from which it comes. */
export const cleanDocumentModifier = Object.freeze({
  _id: undefined,
  createdAt: undefined,
  updatedAt: undefined,
  userId: undefined,
  usedCount: undefined,
  labelsCount: undefined,
  answersCount: undefined,
  entityCount: undefined,
  audienceList: undefined,
  filterId: undefined,
  userData: undefined,
  notificationData: undefined,
  lastRanAt: undefined,
  lastRunId: undefined,
  completedAt: undefined,
  failure: undefined,
});

const isMissing = (value: unknown): boolean => value === undefined || value === null;

/** A copy of a stored document to insert, in which the given fields come before those of the original. */
export const copyOf = (document: Readonly<Fields>, fields: Readonly<Fields>): Fields =>
  omitBy({ ...document, ...cleanDocumentModifier, ...fields }, isMissing);

/** The event from which a creator copies. */
export function baseOf({ baseCommunity }: CreatorContext): Community {
  if (baseCommunity?._id) return baseCommunity;
  throw new Error("Unknown base community.");
}

type Copied = Readonly<{ communityId: string; image: Readonly<{ _id: string }> | undefined }>;

/** Gives a community its own copy of an image. */
export function copyImage({ communityId, image }: Copied): Image | undefined {
  const images = getCollection(COLLECTIONS_NAMES.IMAGES);
  const [stored] = image ? images.table.find({ selector: { _id: image._id } }) : [];
  return stored && images.findOne(images.insert(copyOf(stored, { communityId, widgetConfigId: undefined })));
}

/** What an event has of a kind, without what is about to be removed. */
export const ownedBy = (
  community: Community,
  collectionName:
    | "communication-campaigns"
    | "communication-contentLayouts"
    | "people-profiles"
    | "surveys"
    | "profiles-attributes",
  selector: Readonly<Fields> = {},
): Document[] =>
  getCollection(collectionName).table.find({
    selector: { ...selector, communityId: community._id, removedAt: null },
    sort: { position: 1 },
  });
