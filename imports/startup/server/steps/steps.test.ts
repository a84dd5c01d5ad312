/*
 * Runs the step twice over one test store and compares the readers of four pages that differ in
 * their page type and mode.
 */
import "korvessa-collections/collections";
import { openPagesToMembers } from "imports/startup/server/steps/open-pages-to-members";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import { expect, test } from "vitest";

test("stored pages are opened to members once, except where an organiser has chosen the readers", async () => {
  const store = testStore();
  const communityId = randomId();
  const pages = getCollection("pages");
  const put = (_id: string, fields: object = {}) =>
    pages.table.insert({ _id, communityId, rolesIds: ["own"], ...fields });
  put("people", { systemPageType: "ATTENDEES" });
  put("speakers", { presetPageType: "Speakers" });
  put("chosen", { systemPageType: "ATTENDEES", _mode: "custom" });
  put("news");
  await openPagesToMembers.run(store);
  // A second run must change nothing: if it appended the role again, the first two lists below
  // would hold three ids.
  await openPagesToMembers.run(store);
  const roleOf = (name: string) => getCollection("permissions-roles").findOne({ communityId, name })?._id;
  // The lists stand in the order of insertion. "people" and "speakers" gain a role by their page
  // type, "chosen" is spared by its custom mode, and "news" has no page type at all.
  expect(pages.find({}).map(({ rolesIds }) => rolesIds)).toEqual([
    ["own", roleOf("attendee")],
    ["own", roleOf("page")],
    ["own"],
    ["own"],
  ]);
});
