/*
 * Sends YourMembership a journal entry with the credit that a meeting is worth, for the person
 * whom the job's parameters lead to.
 */
import {
  findCommunity,
  findMeeting,
  findPerson,
  outsideIdIn,
  type SyncParams,
} from "korvessa-importer/server/webhooks/records";
import { callYourMembership } from "korvessa-importer/server/webhooks/yourmembership/call";
import moment from "korvessa-utilities/common/dates";

/** Credits a member with a meeting to which somebody has checked them in. */
export async function createYourmembershipCEUCredit(params: SyncParams): Promise<void> {
  // A meeting that is not found does not stop the call: the credit and the description are then
  // sent empty. The expiry date counts a year from the moment of sending, not from the meeting.
  const meeting = findMeeting(params);
  await callYourMembership(findCommunity(params), "Sa.Members.Certifications.JournalEntry.Create", {
    ID: outsideIdIn(findPerson(params)),
    CEUsEarned: meeting?.ceuCredit,
    CEUsExpireDate: moment().add(1, "year").format("YYYY-MM-DD HH:mm:ss"),
    Description: meeting?.name,
    CreditTypeCode: "CEU",
  });
}
