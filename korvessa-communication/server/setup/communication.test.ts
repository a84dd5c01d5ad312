/*
 * Checks the templates of system messages against the table of their names, and then how an older
 * event catches up with them. The second test brings an event into the state of one that was set
 * up before a message existed, sends, and looks at which templates are there afterwards.
 */
import "korvessa-collections/collections";
import createSystemCampaign from "korvessa-communication/utilities/create-system-campaign";
import { TEMPLATES_NAMES } from "korvessa-communication/server/setup/system-templates";
import { TestAudience } from "korvessa-communication/testing/audience";
import { getCollection } from "korvessa-platform/collection/registry";
import { testStore } from "korvessa-platform/store/testing";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { valuesOf } from "korvessa-utilities/constants/table";
import { expect, test, vi } from "vitest";

test("every message that the system sends has its template", () => {
  // Both sides are sorted because only the names matter, not their order; a name given twice would
  // still show.
  expect(TEMPLATES_NAMES.toSorted()).toEqual(valuesOf<string>(SYSTEM_CAMPAIGNS).toSorted());
});

test("a new kind of message reaches the members of older events; one that an event has removed stays away", () => {
  testStore();
  const error = vi.spyOn(console, "error").mockReturnValue(undefined);
  const { communityId, ...audience } = new TestAudience();
  const [removed, added] = [SYSTEM_CAMPAIGNS.SEND_LEAD_NOTIFICATION, SYSTEM_CAMPAIGNS.SEND_ADMIN_WELCOME];
  const campaigns = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS);
  campaigns.remove({ communityId, name: { $in: [removed, added] } });
  // The event's record still lists `removed` but not `added`. That difference alone tells a
  // template that was taken away from one that never came.
  const systemCampaigns = TEMPLATES_NAMES.filter((name) => name !== added);
  getCollection(COLLECTIONS_NAMES.COMMUNITIES).table.update(
    { _id: communityId },
    { $set: { systemCampaigns } },
  );

  const send = (systemCampaignName: string) =>
    createSystemCampaign({ communityId, systemCampaignName, audienceList: [audience.accountId] });
  expect(send(removed)).toBeNull();
  expect(error).toHaveBeenCalledOnce();
  expect(campaigns.findOne(send(added) ?? "")).toMatchObject({ name: added, status: "queued" });
  expect(send(removed)).toBeNull();
  // All but `removed` are back. The campaign queued above has another status and is not counted.
  expect(campaigns.find({ communityId, status: "template" }).count()).toBe(TEMPLATES_NAMES.length - 1);
});
