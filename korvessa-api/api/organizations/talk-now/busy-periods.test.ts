/*
 * Checks when a booth counts as busy, first with the bare function on hand-made periods, then with
 * the method through a client connection. The second test builds a staff of which only two people
 * should count and gives them one hour in common, so counting a person or a meeting too many
 * changes the answer.
 */
import { afterAll, expect, test } from "vitest";
import { sharedPeriods } from "korvessa-api/api/organizations/talk-now/busy-periods";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { randomId } from "korvessa-platform/random";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const event = await TestEvent.start();
afterAll(() => event.stop());

const at = (hour: number) => new Date(Date.UTC(2090, 0, 1, hour));
const period = (from: number, to: number) => ({ startsAt: at(from), _endsAt: at(to) });

// Each row gives the periods by person and the expected result. In the overlap row the first
// person is busy from 9 to 12 without a break and the second from 11 to 13, which leaves 11 to 12.
// In the last row the two touch at 10, and a period without length isn't reported.
test.each([
  ["nobody works there", [], []],
  ["one has always time", [[period(9, 10)], []], []],
  ["meetings follow each other", [[period(9, 10), period(10, 11)], [period(8, 12)]], [period(9, 11)]],
  ["meetings overlap", [[period(9, 12), period(10, 11)], [period(11, 13)]], [period(11, 12)]],
  ["one begins as the other ends", [[period(9, 10)], [period(10, 11)]], []],
])("%s", (_what, people, busy) => {
  expect(sharedPeriods(people)).toEqual(busy);
});

test("a booth is busy when all its staff has meetings, and not while it is only open", async () => {
  const { communityId, organizationId, people } = event;
  const { MEETINGS, MEETINGS_MEMBERSHIPS, ORGANIZATIONS_MEMBERSHIPS } = COLLECTIONS_NAMES;
  const colleague = event.addPerson({ staffOrganizationId: organizationId });
  const meet = (personId: string, fields: object): void => {
    const meetingId = event.store(MEETINGS, { communityId, ...fields });
    event.store(MEETINGS_MEMBERSHIPS, { communityId, meetingId, personId, rolesIds: [] });
  };
  for (const { personId } of [people.staff, colleague]) {
    event.store(ORGANIZATIONS_MEMBERSHIPS, { communityId, organizationId, personId });
    // Both people get the same open hours from 8 to 20 and the same cancelled meeting from 14 to
    // 15; either would show in the answer if it counted.
    meet(personId, { ...period(8, 20), isChildTradeShow: true });
    meet(personId, { ...period(14, 15), canceledAt: new Date() });
  }
  // Visitors cannot invite them, or meet them at another booth.
  const hidden = event.addPerson({ staffOrganizationId: organizationId, membership: { isVisible: false } });
  const helper = event.addPerson({ staffOrganizationId: randomId() });
  // None of these three has a meeting, so counting one of them would leave somebody free at all
  // times and the answer empty.
  for (const { personId } of [people.memberElsewhere, hidden, helper])
    event.store(ORGANIZATIONS_MEMBERSHIPS, { communityId, organizationId, personId });
  meet(people.staff.personId, period(9, 10));
  // It has no end, and takes an hour as calendars show it.
  meet(colleague.personId, { startsAt: at(9) });
  const client = await event.connect("otherMember");
  const call = { communityId, organizationId };
  expect(await client.call("organizations/talkNow#allStaffBusyPeriods", call)).toMatchObject({
    result: [{ _id: period(9, 10) }],
  });
});
