/*
 * Checks how pages, page routes, sites and navigation links are cleaned and validated, starting
 * from shared sample documents that each case spreads and changes. Most of it concerns the
 * expression that a page route derives from its route while it is cleaned: which paths it matches,
 * how long it takes on a hostile length of path, and when an update may change it.
 */
import { shortest } from "korvessa-platform/testing/measuring";
import navLinkSchema from "korvessa-schema/models/nav-links/nav-link";
import pageSchema from "korvessa-schema/models/page";
import pageRouteSchema from "korvessa-schema/models/page-route";
import { pagesSamples } from "korvessa-schema/models/samples/pages";
import siteSchema from "korvessa-schema/models/sites/site";
import type { Schema } from "korvessa-platform/schema/schema";
import { expect, test } from "vitest";

const { pages, pageRoutes, sites, navLinks } = pagesSamples;
const id = pages.document.communityId;

/**
 * Goes through the schema's own cleaning, since the derivation isn't exported; an undefined route
 * first becomes the default "/".
 */
const expressionOf = (route?: string) =>
  pageRouteSchema.clean({ ...pageRoutes.document, route }, { write: "insert" })["regexRoute"];

// "/people/:id" loses its leading slash and `:id` becomes one group, so "people/ada" matches,
// while "/people/ada/notes" fails because the group takes no slash. The default "/" leaves an
// empty path between the two optional slashes.
test.each([
  ["/speakers", "/speakers/", "/speakers/ada", String.raw`^\/?speakers\/?$`],
  ["/people/:id", "people/ada", "/people/ada/notes", String.raw`^\/?people/([\w.!%-]*)\/?$`],
  [undefined, "/", "/people", String.raw`^\/?\/?$`],
])("the route %s serves %s and not %s", (route, served, other, expression) => {
  expect(expressionOf(route)).toBe(expression);
  expect([served, other].map((path) => new RegExp(expression).test(path))).toEqual([true, false]);
});

test("no route makes its expression slow for a visitor's long path", () => {
  // Twenty parameters side by side must become a single group, with a second one for `:b` after
  // the slash. Twenty adjacent groups would try every way to divide the letters among them before
  // giving up.
  const route = `/${":a".repeat(20)}/:b`;
  expect(pageRouteSchema.accepts({ ...pageRoutes.document, route, regexRoute: "" })).toBe(true);
  const answer = () => {
    // The path has no slash between segments and ends in a space, which no group takes, so the
    // expression must fail after trying all it can: the slow case for backtracking.
    expect(new RegExp(String(expressionOf(route))).test(`${"a".repeat(10_000)} `)).toBe(false);
    expect(pageSchema.accepts({ ...pages.document, route: `${"/a".repeat(5000)} ` })).toBe(false);
  };
  expect(shortest(answer, 200)).toBeLessThan(200);
});

test("an update changes the expression with the route only", () => {
  const clean = (fields: object) =>
    pageRouteSchema.clean({ $set: fields }, { write: "update", isModifier: true });
  // Without a route in the modifier the derivation unsets the given ".*"; with one it overwrites
  // it.
  expect(clean({ name: "People", regexRoute: ".*" })).toEqual({ $set: { name: "People" } });
  expect(clean({ route: "/a", regexRoute: ".*" })).toEqual({
    $set: { route: "/a", regexRoute: String.raw`^\/?a\/?$` },
  });
});

test("a page keeps neither the route nor the role names that came with it", () => {
  const given = { ...pages.document, route: "/agenda", _roleNames: ["Speakers", { labelName: "Staff" }] };
  // The route is virtual and goes on an insert, and the defaults come in beside the sample's own
  // fields.
  expect(pageSchema.clean(given, { write: "insert" })).toEqual({
    ...pages.document,
    _mode: "default",
    html: "",
    switchDelay: 1500,
    useStaticPage: false,
  });
});

test.each<[Schema<object>, object, object, string, string]>([
  [pageSchema, pages.document, { route: "/a b" }, "route", "regEx"],
  [pageSchema, pages.document, { systemPageType: "HOME" }, "systemPageType", "notAllowed"],
  [pageRouteSchema, pageRoutes.document, { route: "/a b" }, "route", "regEx"],
  [siteSchema, sites.document, { type: "BLOG" }, "type", "notAllowed"],
  [siteSchema, sites.document, { pageLayouts: [{ pageId: id }] }, "pageLayouts.0.layoutId", "required"],
  [navLinkSchema, navLinks.document, { widgetConfigId: undefined }, "widgetConfigId", "required"],
  [navLinkSchema, navLinks.document, { systemPageType: "HOME" }, "systemPageType", "notAllowed"],
])("%# refuses %o with %o", (schema, document, wrong, name, type) => {
  // Cleaned without a kind of write, so a page's virtual route is still there to be refused. The
  // array must match in length too: each wrong value may cause one error and no more.
  const errors = schema.errors(schema.clean({ ...document, ...wrong }));
  expect(errors).toMatchObject([{ name, type }]);
});
