/*
 * Sets the status of a campaign member at Salesforce for somebody who has registered here.
 * `syncJolbrekPeopleAttended` checks the registration, takes the person's primary address and has
 * `getJolbrekAttendee` find the member by it; the new status comes from the community's settings.
 */
import {
  escapeSoql,
  executeQuery,
} from "korvessa-importer/server/adapters/salesforce/salesforce-execute-query";
import { findCommunity, findPerson, type SyncParams } from "korvessa-importer/server/webhooks/records";
import { executeSync } from "korvessa-importer/server/webhooks/salesforce/salesforce-sync";
import { requireSyncEvent } from "korvessa-importer/server/webhooks/salesforce/sync-event";
import type Community from "korvessa-collections/models/communities/community";
import { _console } from "korvessa-utilities/common/console";
import { memberOf, textOf } from "korvessa-utilities/common/operation";

type Attendee = Readonly<{ campaignMemberId: string | undefined }>;

/** Who has this address in the campaign that is synchronised. */
export async function getJolbrekAttendee({
  email,
  community,
}: Readonly<{ email: string | undefined; community: Community }>): Promise<Attendee> {
  const campaign = requireSyncEvent(community);
  // The search takes an empty address for that of all who have none.
  if (!email) return { campaignMemberId: undefined };
  // Both conditions are needed, as one address can be a member of several campaigns. If several
  // records match, the first is taken.
  const [member] = await executeQuery(
    `SELECT Id FROM CampaignMember WHERE Contact.Email = '${escapeSoql(email)}' AND CampaignId = '${escapeSoql(campaign)}'`,
    community,
  );
  // Undefined when the campaign has no member with this address.
  return { campaignMemberId: textOf(member, "Id") };
}

/** Gives somebody who has registered here the state in the campaign that the settings name. */
export async function syncJolbrekPeopleAttended({ communityId, document }: SyncParams): Promise<void> {
  const community = findCommunity({ communityId });
  const campaignId = requireSyncEvent(community);
  const id = document?._id;
  // Throws instead of returning, so the caller learns that nothing was synchronised. No query has
  // been sent by then.
  if (!memberOf(memberOf(document, "membership"), "firstRegisteredAt")) {
    _console.log("The user does not register yet: ", { id });
    throw new Error(`The user doesn't register yet ${id}`);
  }
  // The address is that of the person behind the profile, not a field of the document.
  const email = findPerson({ document })?.primaryEmail();
  const { campaignMemberId } = await getJolbrekAttendee({ email, community });
  // The value is the same for everybody in the community; nothing in the document changes it.
  const object = { Status: community.salesforceIntegration?.status };
  await executeSync({ object, community, apiName: "CampaignMember", id: campaignMemberId });
  _console.log(`The user with ID ${id} was updated on Salesforce JOLBREK`, { campaignId });
}
