import { SOUGHT_CONTACT_SELECTOR } from "korvessa-collections/collections/leads/helpers";
import { threadsOf } from "korvessa-collections/query-builders/messages/readable-by";
import type { Selector } from "korvessa-platform/documents/types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { valuesNamedIn } from "./named-values";
import { SharedAnswer } from "./shared-answer";
import { textsOf, type Viewer } from "./viewer";

const { LEADS, MEETINGS, MEETINGS_MEMBERSHIPS, MESSAGES, ORGANIZATIONS_MEMBERSHIPS, PEOPLE_PROFILES } =
  COLLECTIONS_NAMES;

/** Those who do not want to be found. */
export const hiddenPeople = new SharedAnswer((communityId: string) =>
  textsOf(PEOPLE_PROFILES, { communityId, "membership.isVisible": false }, "personId"),
);

/** Of the meetings that are asked for the private ones in which the viewer takes part. */
export function ownPrivateMeetings({ meetingsIds }: Viewer, asked: Selector): Selector | undefined {
  const named = valuesNamedIn(asked, "meetingId")?.filter((id) => meetingsIds.includes(id)) ?? [];
  const ids = named.length > 0 ? textsOf(MEETINGS, { _id: { $in: named }, isPrivate: true }, "_id") : [];
  return ids.length > 0 ? { meetingId: { $in: ids } } : undefined;
}

/** Those of some people who have written to a person in private. An answer names no recipients: it goes to its thread. */
function writersTo(personId: string, communityId: string, peopleIds: readonly string[]): string[] {
  const theirs = { communityId, authorId: { $in: peopleIds }, isPrivate: true };
  if (textsOf(MESSAGES, theirs, "authorId").length === 0) return [];
  const threads = { postId: { $in: threadsOf(personId, { communityId }) } };
  return textsOf(MESSAGES, { ...theirs, $or: [{ recipientsIds: personId }, threads] }, "authorId");
}

/**
 * Hidden people whom the viewer knows all the same: they meet them in private, have written to them, stand at the same
 * booth, or have left their details there. They find them where they ask for them, never in a list of the event's people.
 */
export function acquaintances(viewer: Viewer, asked: Selector): Selector | undefined {
  const { communityId, personId, organizationId, meetingsIds } = viewer;
  const named = valuesNamedIn(asked, "personId");
  if (!named || !communityId || !personId) return undefined;
  const hidden = hiddenPeople.of(communityId).filter((id) => named.includes(id));
  if (hidden.length === 0) return undefined;
  const they = { communityId, personId: { $in: hidden } };
  const meetings = textsOf(MEETINGS, { _id: { $in: meetingsIds }, isPrivate: true }, "_id");
  const known = [
    ...textsOf(MEETINGS_MEMBERSHIPS, { ...they, meetingId: { $in: meetings }, removedAt: null }, "personId"),
    ...writersTo(personId, communityId, hidden),
    ...(organizationId
      ? [
          ...textsOf(ORGANIZATIONS_MEMBERSHIPS, { ...they, organizationId }, "personId"),
          ...textsOf(LEADS, { ...they, organizationId, ...SOUGHT_CONTACT_SELECTOR }, "personId"),
        ]
      : []),
  ];
  return known.length > 0 ? { personId: { $in: [...new Set(known)].toSorted() } } : undefined;
}
