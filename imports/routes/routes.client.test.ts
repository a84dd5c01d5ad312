/*
 * Looks up sample addresses in the real route table and compares what each one finds: the page
 * types along the matched branch, outermost first, and the parameters taken from the path. The
 * table is parsed once and shared by the rows.
 */
import { routes } from "imports/routes/routes";
import { findRoute, parseRoutes } from "korvessa-ui/router/routes";
import { expect, test } from "vitest";

const table = parseRoutes(routes);

// Several rows guard fixed words against being read as ids: "/meetings/private" must give no
// meetingId. "/campaigns" has no page type and ends at the catch-all route, which puts the path
// into "rest".
test.each([
  ["/", [], {}],
  ["/people/p1/subscription", ["ATTENDEE_DETAILS", "COMMUNICATIONS_SETTINGS"], { personId: "p1" }],
  ["/meetings/private", ["MEETINGS_PRIVATE"], {}],
  ["/meetings/virtual/private/m1", ["MEETINGS_VIRTUAL_PRIVATE_DETAILS"], { meetingId: "m1" }],
  ["/meetings/m1/manage/check-in", ["MEETING_SETTINGS"], { meetingId: "m1" }],
  ["/leads/people", ["ATTENDEES"], {}],
  [
    "/leads/o1/people/p1",
    ["ORGANIZATION_SETTINGS", "ATTENDEE_DETAILS"],
    { organizationId: "o1", personId: "p1" },
  ],
  ["/leads/lead-details/l1", ["ORGANIZATION_SETTINGS"], { leadId: "l1" }],
  ["/redirect/c1", ["REGISTRATION"], { communityId: "c1" }],
  ["/redirect/c1/x", ["REGISTRATION"], { communityId: "c1", destinationRoute: "x" }],
  ["/campaigns", [], { rest: "campaigns" }],
])("%s", (pathname, types, params) => {
  const found = findRoute(table, pathname);
  // Routes without a page type, such as the one that wraps all pages, drop out of the list. An
  // address that finds no route gives undefined and fails even where an empty list is expected.
  expect(found?.branch.flatMap(({ systemPageType }) => systemPageType ?? [])).toEqual(types);
  expect(found?.params).toEqual(params);
});
