import { getCollection } from "korvessa-platform/collection/registry";
import type Community from "korvessa-collections/models/communities/community";
import { getCommunityDomain } from "korvessa-utilities/common/domain";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { hostNameOf } from "korvessa-utilities/lib/host-name";
import isCustomDomain from "korvessa-utilities/lib/is-custom-domain";

/**
 * The host name in what somebody gives as an event's own domain, as browsers name it when they look for the event.
 * Refuses one that cannot lead to this event.
 */
export function readFreeDomain(given: unknown, event?: Pick<Community, "_id" | "slug">): string {
  const domain = typeof given === "string" ? hostNameOf(given.trim()) : undefined;
  if (!domain) throw new Error(`"${String(given)}" is no host name: write it as in www.example.org`);
  if (event?.slug && domain === getCommunityDomain(event.slug)) return domain;
  if (!isCustomDomain(domain))
    throw new Error(
      `"${domain}" lies below this server's own host, where an event is found by its slug: choose that${event ? "" : " with --slug"}`,
    );
  const others = { domain, removedAt: null, ...(event && { _id: { $ne: event._id } }) };
  if (getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(others))
    throw new Error(`The domain "${domain}" belongs to another event`);
  return domain;
}
