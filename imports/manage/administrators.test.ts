/*
 * Appoints two helpers, one with a profile in the event and one without, then dismisses both and
 * compares their roles at each step.
 */
import { appoint, dismiss, findMembers } from "imports/manage/administrators";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { expect, test } from "vitest";

test("helpers become event staff, whether they are known or not, and no more than that, until it is taken back", () => {
  const { communityId } = testEvent();
  const event = getCollection("communities").findOne(communityId) ?? expect.fail();
  const { accountId } = event;
  const addresses = ["known@example.org", "new@example.org"];
  getCollection("users").findOrCreatePersonProfile({ accountId, communityId, email: addresses[0] });
  // The first address is found, so the error is about the second, which `appoint` has yet to make
  // a profile for.
  expect(() => findMembers(event, addresses)).toThrow("Nobody with the address new@example.org takes part");

  const roles = () =>
    findMembers(event, addresses).map((member) => {
      const names = member.getRoles().map(({ name }) => name);
      // Keeps to a fixed order for comparing, and looks for "admin" so that an office too many
      // would show.
      return ["attendee", "event-staff", "admin"].filter((name) => names.includes(name));
    });
  for (const address of addresses) appoint(event, address, "isEventStaff");
  expect(roles()).toEqual([
    ["attendee", "event-staff"],
    ["attendee", "event-staff"],
  ]);
  for (const member of findMembers(event, addresses)) dismiss(member, "isEventStaff");
  // Losing the office leaves them attendees.
  expect(roles()).toEqual([["attendee"], ["attendee"]]);
});
