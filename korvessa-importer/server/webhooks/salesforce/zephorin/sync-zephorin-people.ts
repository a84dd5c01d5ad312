/*
 * Keeps a Salesforce attendee record in step with a profile here, and gives it a sign-in link.
 * Each sync finds the community, insists on a configured event and takes the attendee's outside id
 * from the document; without that id it ends quietly. Both syncs write through updateAttendee,
 * which decides which failures reach the caller. The on-demand variant runs the two in turn.
 */
import type Community from "korvessa-collections/models/communities/community";
import { mayHaveDoneNothing } from "korvessa-importer/server/adapters/common/patience";
import {
  findCommunity,
  findPerson,
  outsideIdIn,
  type SyncParams,
} from "korvessa-importer/server/webhooks/records";
import { executeSync } from "korvessa-importer/server/webhooks/salesforce/salesforce-sync";
import { requireSyncEvent } from "korvessa-importer/server/webhooks/salesforce/sync-event";
import { reasonOf } from "korvessa-importer/server/webhooks/webhook-log";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { _console } from "korvessa-utilities/common/console";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { formatAuthorizedUrl } from "korvessa-utilities/lib/accounts/authenticated-url";

const { LABEL_SETS, LABELS, PEOPLE_PROFILES, USERS } = COLLECTIONS_NAMES;

/**
 * Resolves normally also after some failures: only those that mayHaveDoneNothing picks out are
 * thrown again, and the others end as a line in the console. A caller therefore cannot take a
 * normal return as proof that the record was written.
 */
async function updateAttendee(community: Community, id: string, object: Readonly<Fields>): Promise<void> {
  try {
    await executeSync({ object, community, apiName: "conference360__Attendee__c", id });
    _console.log(`Person with external id ${id} found at ZEPHORIN database.`);
  } catch (error) {
    if (mayHaveDoneNothing(error)) throw error;
    _console.error(`Error to update the attendee - ID: ${id}`, reasonOf(error));
  }
}

/** Gives the attendee there a link that signs them in here. Nobody else sees it, the log included. */
export async function syncZEPHORINPeopleMagicLink({ communityId, document }: SyncParams): Promise<void> {
  const community = findCommunity({ communityId });
  // Called for its throw alone: without a configured event nothing is looked up or sent.
  requireSyncEvent(community);
  const id = outsideIdIn(document);
  const userId = findPerson({ document })?.userId;
  // Checked before the link is built, so that no login token is created for somebody who has no
  // user or no record there.
  if (!id || !userId) return;
  const link = formatAuthorizedUrl(community.appHost(), getCollection(USERS).createLoginToken(userId));
  await updateAttendee(community, id, { Korvessa_Link__c: link });
}

/** The names of a profile's labels that belong to the set with this key. */
function namesOfLabels(communityId: string, labelsIds: unknown, key: string): string {
  const scope = { communityId, collectionName: PEOPLE_PROFILES };
  const set = getCollection(LABEL_SETS).findOne({ ...scope, key });
  // No such set, or labels that are not a list, gives an empty text. Unlike undefined, which
  // JSON.stringify drops from the body, an empty text is sent. Two labels named Gold and Press
  // give "Gold,Press".
  if (!set || !Array.isArray(labelsIds)) return "";
  return getCollection(LABELS)
    .find({ _id: { $in: labelsIds }, labelSetId: set._id, communityId })
    .map(({ name }) => name)
    .join(",");
}

/** Brings the attendee there in line with the profile here. */
export async function syncZEPHORINPeople({ communityId, document }: SyncParams): Promise<void> {
  const community = findCommunity({ communityId });
  requireSyncEvent(community);
  const id = outsideIdIn(document);
  if (!id) return;
  const field = (name: string): unknown => memberOf(document, name);
  // A profile field that is undefined drops out of the JSON body and so is not part of the change,
  // while null is sent as null.
  await updateAttendee(community, id, {
    conference360__First_Name__c: field("firstName"),
    conference360__Last_Name__c: field("lastName"),
    conference360__Title__c: field("title"),
    conference360__Account_Name__c: field("companyName"),
    conference360__Email__c: findPerson({ document })?.primaryEmail(),
    conference360__Registration_status__c: namesOfLabels(
      communityId,
      field("labelsIds"),
      "registrationStatus",
    ),
    ZEPHORIN_VIP_Identifier__c: namesOfLabels(communityId, field("labelsIds"), "vipIdentifier"),
  });
}

/**
 * The link goes first, and an error thrown there keeps the profile from being sent. Each step
 * looks up the community and the outside id for itself.
 */
export async function syncZEPHORINPeopleOnDemand(params: SyncParams): Promise<void> {
  await syncZEPHORINPeopleMagicLink(params);
  await syncZEPHORINPeople(params);
}
