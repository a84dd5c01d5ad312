/*
 * Follows a visit to a meeting whose record arrives after its page has opened. Two meetings are
 * opened in turn while the table is empty, then both records are inserted. Calls to the server go
 * to a mock, whose arguments show which organizations heard of the visit.
 */
import { openCache } from "imports/startup/client/open-cache";
import "korvessa-collections/collections/meetings/meetings";
import "korvessa-collections/collections/people/profiles";
import { getCollection } from "korvessa-platform/collection/registry";
import { flush } from "korvessa-platform/reactivity/computation";
import { tryToRegisterOrganizationPassiveLead as visit } from "korvessa-ui/actions/passive-leads";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { setCookieScope } from "korvessa-utilities/lib/scope/client-scope";
import { expect, test, vi } from "vitest";

const call = vi.hoisted(() => vi.fn());
vi.mock("korvessa-utilities/lib/ddp/call", () => ({ call }));
openCache();

test("a visit to a meeting that is still on its way counts once it is there, unless the visitor has left", () => {
  vi.useFakeTimers();
  setCookieScope({ communityId: "community" });
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS).table;
  const open = (meetingId: string) => {
    visit({ params: { meetingId } }, "ada", { systemPageType: TYPES.MEETING_DETAILS });
    // Outlasts the debounce, so that the next visit is not dropped.
    vi.advanceTimersByTime(2000);
  };
  open("left");
  // Opening this page ends the wait for "left", so organization "a" is never reported.
  open("talk");
  expect(call).not.toHaveBeenCalled();
  meetings.insert({ _id: "left", organizationIds: ["a"] });
  meetings.insert({ _id: "talk", organizationIds: ["b"] });
  flush();
  // The wait ended with the first flush, so "c", added afterwards, is not reported.
  meetings.update({ _id: "talk" }, { $set: { organizationIds: ["b", "c"] } });
  flush();
  expect(call.mock.calls.map(([, { organizationId }]) => organizationId)).toEqual(["b"]);
});
