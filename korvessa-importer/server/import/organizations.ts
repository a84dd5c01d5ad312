import type OrganizationProfile from "korvessa-collections/models/organizations/profile";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { ImportContext, Outcome } from "korvessa-importer/server/import/context";
import { STAFF } from "korvessa-importer/server/import/fields";
import { findPeopleIds, labelsAfter, nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { difference } from "korvessa-vendor/lodash";

const { ORGANIZATIONS, ORGANIZATIONS_MEMBERSHIPS, ORGANIZATIONS_PROFILES } = COLLECTIONS_NAMES;

/** By the outside system's id; a row without one by its name. */
export function findOrganization(row: Row, { community }: ImportContext): OrganizationProfile | undefined {
  const externalId = nameIn(row, "membership.externalId");
  const scope = { communityId: community._id, removedAt: null };
  const by = externalId ? { "membership.externalId": externalId } : { name: nameIn(row, "name") ?? "" };
  return getCollection(ORGANIZATIONS_PROFILES).findOne({ ...scope, ...by });
}

/** Staff only grows: who helps at a booth besides, the outside system need not know. */
export function importOrganization(
  row: Row,
  existing: OrganizationProfile | undefined,
  context: ImportContext,
): Outcome {
  const { photo, location, ...fields } = row.fields;
  if (!existing && !fields["name"]) throw new ImporterError("No Name", "A new organisation needs a name");
  const { _id: communityId, accountId } = context.community;
  const all = {
    ...fields,
    ...(location !== undefined && { locationId: context.locationId(location) }),
    ...(typeof photo === "string" && { picture: { url: photo } }),
    ...labelsAfter(row, existing?.labelsIds ?? [], context),
  };
  const outcome = context.save(all, existing, (document) => {
    const { name, description, membership } = document;
    const organizationId = getCollection(ORGANIZATIONS).insert({ accountId, name, description, membership });
    return getCollection(ORGANIZATIONS_PROFILES).insert({ ...document, organizationId, communityId });
  });
  const organizationId = getCollection(ORGANIZATIONS_PROFILES).findOne(outcome.id)?.organizationId;
  const named = findPeopleIds(row.people[STAFF] ?? [], context);
  if (!organizationId || named.length === 0) return outcome;
  const staff = getCollection(ORGANIZATIONS_MEMBERSHIPS);
  const peopleIds = difference(named, staff.getPeopleIds({ communityId, organizationId }));
  if (peopleIds.length === 0) return outcome;
  staff.addMembers({ communityId, organizationId, peopleIds, isByOrganizers: true });
  return outcome.how === "ignored" ? { ...outcome, how: "updated" } : outcome;
}
