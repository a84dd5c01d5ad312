/*
 * Gives a profile the label "Member" when the company behind its mail domain is active at
 * Salesforce. `addMemberLabel` takes the domain from the stored profile's primary address,
 * `isMembersDomain` follows it to a company and its account, and `findOrCreateLabel` supplies the
 * label's id. Nothing is written to Salesforce.
 */
import type Community from "korvessa-collections/models/communities/community";
import { mayHaveDoneNothing } from "korvessa-importer/server/adapters/common/patience";
import {
  escapeSoql,
  executeQuery,
} from "korvessa-importer/server/adapters/salesforce/salesforce-execute-query";
import { findCommunity, type SyncParams } from "korvessa-importer/server/webhooks/records";
import { getCollection } from "korvessa-platform/collection/registry";
import { _console } from "korvessa-utilities/common/console";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { LABEL_SETS, LABELS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** Whether the company to which a mail domain belongs is an active member. */
async function isMembersDomain(domain: string, community: Community): Promise<boolean> {
  // The domain comes from somebody's address, so it is escaped before it goes into the query.
  const [found] = await executeQuery(
    `SELECT OrderApi__Company__c FROM OrderApi__AccountDomain__c WHERE OrderApi__Value__c = '${escapeSoql(domain)}'`,
    community,
  );
  const company = textOf(found, "OrderApi__Company__c");
  // A domain that belongs to no company is settled here, without the second query.
  if (!company) return false;
  const [account] = await executeQuery(
    `SELECT Activity_Status__c FROM Account WHERE Id = '${escapeSoql(company)}'`,
    community,
  );
  return textOf(account, "Activity_Status__c") === "Active";
}

/**
 * An existing label counts whatever its case, so "MEMBER" is used as it is. Otherwise one is made
 * in the community's label set `ribbons`, or without a set if there is none.
 */
function findOrCreateLabel(communityId: string): string {
  const scope = { communityId, collectionName: PEOPLE_PROFILES };
  const present = getCollection(LABELS)
    .find(scope)
    .fetch()
    .find(({ name }) => name?.toLowerCase() === "member");
  const labelSetId = getCollection(LABEL_SETS).findOne({ ...scope, key: "ribbons" })?._id;
  return present?._id ?? getCollection(LABELS).insert({ ...scope, name: "Member", labelSetId });
}

/** Marks those whose company is a member there. What fails is logged, and tried with no one again. */
export async function addMemberLabel({ communityId, document }: SyncParams): Promise<void> {
  _console.log("--> syncing salesforce cdata:", document);
  try {
    const community = findCommunity({ communityId });
    const profiles = getCollection(PEOPLE_PROFILES);
    const profile = profiles.findOne({ _id: document?._id ?? null, communityId });
    const domain = profile?.primaryEmail()?.split("@")[1];
    // The order spares Salesforce a query for a missing profile or address.
    if (!profile || !domain || !(await isMembersDomain(domain, community))) return;
    _console.log("--> found a member on: ", domain);
    // The label is no news for the system from which it comes.
    profiles.update(
      { _id: profile._id, communityId },
      { $push: { labelsIds: findOrCreateLabel(communityId) } },
      { communityId, noWebhooks: true },
    );
  } catch (error) {
    // An error that may have had no effect goes on to the caller. Any other ends in the log, and
    // the caller sees success.
    if (mayHaveDoneNothing(error)) throw error;
    _console.error(error);
  }
}
