/*
 * Parses one small route table and checks, for a list of addresses, which pages `findRoute` opens
 * and which parameters it reads. The table mixes optional segments, an index route, groups without
 * a component and a catch-all, so the order of the search decides several of the cases.
 */
import { findRoute, parseRoutes } from "korvessa-ui/router/routes";
import type { Route } from "korvessa-ui/router/routes";
import { expect, test } from "vitest";

const component = () => null;
const page = (path: string, active: string, routes: readonly Route[] = []): Route => ({
  path,
  active,
  component,
  routes,
});

/**
 * "private" must stand before ":meetingId", which would fit "/meetings/private" too. "meetings"
 * has no component and is no destination itself, so "/meetings" falls through to "*".
 */
const table = parseRoutes([
  page("/redirect/:communityId(/:destinationRoute)", "redirect"),
  {
    path: "/",
    routes: [
      { isIndex: true, active: "home", component },
      {
        active: "layout",
        component,
        routes: [
          page("people/:personId", "person", [page("subscription", "subscription")]),
          { path: "meetings", routes: [page("private", "private"), page(":meetingId", "meeting")] },
          page("*", "unknown"),
        ],
      },
    ],
  },
]);

// The broken escape "%E0%A4%A" cannot be decoded and comes back as written.
test.each([
  ["/", ["home"], {}],
  ["/redirect/c1", ["redirect"], { communityId: "c1" }],
  ["/redirect/c1/a%2Fb", ["redirect"], { communityId: "c1", destinationRoute: "a/b" }],
  ["/people/p%201/", ["layout", "person"], { personId: "p 1" }],
  ["/people/%E0%A4%A", ["layout", "person"], { personId: "%E0%A4%A" }],
  ["/people/p1/subscription", ["layout", "person", "subscription"], { personId: "p1" }],
  ["/meetings/private", ["layout", "private"], {}],
  ["/meetings/m1", ["layout", "meeting"], { meetingId: "m1" }],
  ["/meetings", ["layout", "unknown"], { rest: "meetings" }],
  ["/no/such/page", ["layout", "unknown"], { rest: "no/such/page" }],
])("%s", (pathname, pages, params) => {
  const found = findRoute(table, pathname);
  // Routes without `active`, such as "/" and "meetings", drop out of the compared list.
  expect(found?.branch.flatMap(({ active }) => active ?? [])).toEqual(pages);
  expect(found?.params).toEqual(params);
});
