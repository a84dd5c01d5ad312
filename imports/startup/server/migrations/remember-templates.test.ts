/*
 * Brings an event into the state from before templates were remembered, with one template already
 * removed, and runs the migration on it. Asking for that message afterwards must not bring it
 * back.
 */
import "korvessa-collections/collections";
import { rememberTemplates } from "imports/startup/server/migrations/remember-templates";
import createSystemCampaign from "korvessa-communication/utilities/create-system-campaign";
import { TestAudience } from "korvessa-communication/testing/audience";
import { getCollection } from "korvessa-platform/collection/registry";
import { testStore } from "korvessa-platform/store/testing";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { expect, test, vi } from "vitest";

test("a message whose template an event has removed earlier stays away", async () => {
  const store = testStore();
  const { communityId } = new TestAudience();
  const systemCampaignName = SYSTEM_CAMPAIGNS.SEND_LEAD_NOTIFICATION;
  getCollection("communication-campaigns").remove({ communityId, name: systemCampaignName });
  // Without this field the event is one of those that the migration's null selector has to find.
  getCollection("communities").table.update({ _id: communityId }, { $unset: { systemCampaigns: true } });
  await rememberTemplates.run(store);
  vi.spyOn(console, "error").mockReturnValue(undefined);
  // Null means that no campaign was made in place of the one removed above.
  expect(createSystemCampaign({ communityId, systemCampaignName, audienceList: [] })).toBeNull();
});
