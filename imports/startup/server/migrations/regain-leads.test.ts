/*
 * Runs the migration over the leads of two people who both visited the booth as its staff, of whom
 * only Bob still has a membership. The search for leads without staff must then show Ann alone.
 */
import { regainLeads } from "imports/startup/server/migrations/regain-leads";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { currentStore } from "korvessa-platform/store/current";
import { expect, test } from "vitest";

test("former staff of a booth are leads of it again, and present staff are none", async () => {
  const { communityId, ann, bob } = testEvent();
  const organizationId = randomId();
  const place = { communityId, organizationId };
  const leads = getCollection("leads");
  for (const personId of [ann, bob]) {
    const interactions = [{ type: "VISIT", isOrganizationStaff: true }];
    // Ann's lead says false while her visit says true, which is the pair that the migration
    // selects. Bob's lead says true and is passed over.
    const isOrganizationStaff = personId === bob;
    leads.table.insert({
      _id: personId,
      ...place,
      personId,
      type: "PASSIVE",
      isOrganizationStaff,
      interactions,
    });
  }
  getCollection("organizations-memberships").table.insert({ _id: bob, ...place, personId: bob });
  // The second run starts from what the first has left, so repeating the migration must not change
  // the outcome.
  for (let times = 0; times < 2; times++) await regainLeads.run(currentStore());
  const shown = leads.findBy("search", { ...place, noStaff: true });
  expect(shown.map(({ personId }) => personId)).toEqual([ann]);
});
