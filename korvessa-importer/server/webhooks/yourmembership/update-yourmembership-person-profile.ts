/*
 * Sends the mapped fields of one profile to the matching YourMembership member. The community's
 * sync map pairs element names there with field names here; for each pair a reader is looked up
 * and applied to the stored profile. A missing map, outside id or profile throws before anything
 * is sent.
 */
import {
  getAttributeFieldMapper,
  getAttributeFields,
  transformPeopleMapperValue,
} from "korvessa-importer/server/exporter/common";
import { PEOPLE_CUSTOM_FIELDS_MAPPER } from "korvessa-importer/server/exporter/mappers";
import {
  findCommunity,
  findPerson,
  outsideIdIn,
  type SyncParams,
} from "korvessa-importer/server/webhooks/records";
import { callYourMembership } from "korvessa-importer/server/webhooks/yourmembership/call";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** Brings the member there in line with the profile here, field by field as the sync map says. */
export async function updateYourMembershipPersonProfile(params: SyncParams): Promise<void> {
  const { communityId, document } = params;
  const community = findCommunity(params);
  const map = community.yourmembershipIntegration?.yourMembershipSyncMap;
  if (!map) throw new Error("The sync doesnt have a sync map for YourMembership");
  const memberId = outsideIdIn(findPerson(params));
  if (!memberId) throw new Error("Profile without external id can't execute sync.");
  const fields = getAttributeFields({ communityId, collectionName: PEOPLE_PROFILES });
  const readers = getAttributeFieldMapper(fields, communityId, PEOPLE_PROFILES);
  const selector = { _id: document?._id ?? null, communityId };
  // The profile is read afresh from the table, so the values sent are those at the time of the
  // job, not those in the document that came with it.
  const [profile] = getCollection(PEOPLE_PROFILES).table.find({ selector, limit: 1 });
  if (!profile) throw new Error(`The profile ${document?._id} is gone`);
  const elements = Object.entries(map).flatMap(([name, field]): [string, unknown][] => {
    if (!field) return [];
    // The event's own attribute fields come first; the general mapper is asked only for a field
    // they do not have. A pair with no field or no reader is left out, whereas a reader that
    // returns undefined still sends an empty element.
    const read = readers[field] ?? transformPeopleMapperValue(PEOPLE_CUSTOM_FIELDS_MAPPER[field], community);
    return read ? [[name, read(profile)]] : [];
  });
  await callYourMembership(
    community,
    "Sa.People.Profile.Update",
    { ID: memberId, ...Object.fromEntries(elements) },
    { isUndeclared: true },
  );
}
