/*
 * Checks how interactions change a lead and who is told of it. The table test looks at
 * incLeadsTypeCount alone. The longer one plays through one event in which the same person
 * contacts a booth repeatedly while its staff leaves, so each step builds on the state left by
 * those before it. Its contact helper joins the parts: it updates the counter and type, stores the
 * interaction and then asks for a campaign.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { createNotificationCampaign } from "korvessa-collections/collections/leads/campaigns";
import { createInteractionObject, incLeadsTypeCount } from "korvessa-collections/collections/leads/helpers";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import type { LeadInteractionType } from "korvessa-utilities/constants/leads";
import { expect, test, vi } from "vitest";

// Each row holds the lead so far, the kind and the expected changes. In the third, a visit raises
// visitsCount from 1 to 2, and the earlier scan keeps the lead active. The last row shows that a
// name inherited by every object is not taken for a kind, since the kinds are looked up in a Map.
test.each<[Parameters<typeof incLeadsTypeCount>[0], string, object]>([
  [{}, "VISIT", { visitsCount: 1, type: "PASSIVE" }],
  [{ visitsCount: 1 }, "SCANNED", { scannedCount: 1, type: "ACTIVE" }],
  [{ visitsCount: 1, scannedCount: 1 }, "VISIT", { visitsCount: 2, type: "ACTIVE" }],
  [{}, "ASSIGN_LEAD_TO", { assignedToCount: 1, type: "ACTIVE" }],
  [{ type: "ACTIVE", staffMet: [] }, "VISIT", { visitsCount: 1, type: "ACTIVE" }],
  [{}, "EDIT", {}],
  [{}, "constructor", {}],
])("%j and then %s", (lead, kind, expected) => {
  vi.spyOn(console, "warn").mockReturnValue(undefined);
  expect(incLeadsTypeCount(lead, kind)).toEqual(expected);
});

test("an exhibitor hears of requests, counts their leads, and forgets who has left the event", () => {
  const { communityId, ann, bob, eve, sent } = testEvent();
  const [leads, organizations] = [getCollection("leads"), getCollection("organizations-profiles")];
  const organizationId = randomId();
  const booth = { organizationId, communityId };
  organizations.insert({ ...booth, name: "Acme" }, { noHooks: true });
  const staff = getCollection("organizations-memberships");
  // Eve works for another booth, and could not open the lead.
  staff.addMembers({ communityId, organizationId: randomId(), peopleIds: [eve] });
  staff.addMembers({ ...booth, peopleIds: [ann, eve] });

  // The lead is read before the write, because the new counter builds on the old one, and again
  // after it, because the campaign depends on the interaction just added. On first contact there
  // is no lead, and an empty object takes its place.
  const contact = (type: LeadInteractionType) => {
    const lead = leads.findOne({ personId: bob, ...booth });
    leads.upsert(
      { personId: bob, ...booth },
      {
        $set: incLeadsTypeCount(lead ?? {}, type),
        $push: { interactions: createInteractionObject({ type, interactionPersonId: ann }) },
      },
    );
    const changed = leads.findOne({ personId: bob, ...booth });
    if (changed) createNotificationCampaign(changed);
    return changed;
  };
  expect(contact("VISIT")?.isPassive()).toBe(true);
  expect(sent()).toEqual([]);
  // The latest interaction decides whether a campaign is made, so the clock moves on to give each
  // its own time.
  vi.setSystemTime(Date.now() + 1000);
  expect(contact("REQUEST")?.isPassive()).toBe(false);
  expect(sent()).toEqual([SYSTEM_CAMPAIGNS.SEND_LEAD_NOTIFICATION]);
  const { audienceList } = getCollection("communication-campaigns").findOne({ status: "queued" }) ?? {};
  expect(audienceList).toEqual([getCollection("people").findOne(ann)?.userId]);
  vi.setSystemTime(Date.now() + 1000);
  expect(contact("SCANNED")?.getWhoScanned()?._id).toBe(ann);
  // Still one, since a scan is not a request.
  expect(sent()).toHaveLength(1);
  // Of two brands with one contact, both have somebody who hears of their leads.
  staff.removeMemberships(communityId, organizationId, [ann]);
  const toldOfNext = (): unknown => {
    vi.setSystemTime(Date.now() + 1000);
    contact("REQUEST");
    return getCollection("communication-campaigns").find({ status: "queued" }).fetch().at(-1)?.audienceList;
  };
  // With Ann gone, Eve is the only one left at this booth and is told despite her other one.
  expect(toldOfNext()).toEqual([getCollection("people").findOne(eve)?.userId]);
  // Without anybody at the booth the organisers do.
  staff.removeMemberships(communityId, organizationId, [eve]);
  const organiser = { personId: ann, communityId };
  // Ann no longer belongs to the booth, so she can be in the audience only as an administrator.
  getCollection("people-profiles").update(organiser, { $set: { "membership.isAdmin": true } });
  expect(toldOfNext()).toEqual([getCollection("people").findOne(ann)?.userId]);
  vi.useRealTimers();

  organizations.findOne(booth)?.updateCounts();
  // Five contacts by one person make one lead, and an active one.
  expect(organizations.findOne(booth)).toMatchObject({ activesCount: 1, passivesCount: 0 });
  leads.remove({ personId: bob, communityId });
  // Nothing calls updateCounts in between: the removal itself must bring the count down.
  expect(organizations.findOne(booth)).toMatchObject({ activesCount: 0, passivesCount: 0 });
});
