/*
 * Checks two things together: how actions are found by group and name, and which page visits are
 * reported to exhibitors. The server call is replaced by a mock, so visits are read from its
 * recorded arguments. The visits share one debounced function, so the order of the steps and the
 * faked time between them matter.
 */
import { openCache } from "imports/startup/client/open-cache";
import "korvessa-collections/collections/meetings/meetings";
import "korvessa-collections/collections/people/profiles";
import { getCollection } from "korvessa-platform/collection/registry";
import appActions from "korvessa-ui/actions/app-actions";
import { tryToRegisterOrganizationPassiveLead as visit } from "korvessa-ui/actions/passive-leads";
import { COLLECTIONS_NAMES as C } from "korvessa-utilities/constants/collections-names";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { setCookieScope } from "korvessa-utilities/lib/scope/client-scope";
import { expect, test, vi } from "vitest";

/**
 * vi.mock is moved above the imports, so the mock has to be hoisted too, or its factory could not
 * reach it.
 */
const call = vi.hoisted(() => vi.fn());
vi.mock("korvessa-utilities/lib/ddp/call", () => ({ call }));
openCache();

test("an action that nobody offers does nothing", () => {
  expect(appActions.getAction("nowhere", "create")(1)).toEqual({ type: "NULL_ACTION", payload: null });
});

test("who acts before the code is there, and has no connection, hears why nothing happens", async () => {
  appActions.registerActions("session", () => Promise.reject(new TypeError("Failed to fetch")));
  const dispatch = vi.fn();
  // A group that loads as a promise gives a thunk, hence the second call with dispatch.
  await expect(Object(appActions.getAction("session", "sessionCreate"))()(dispatch)).rejects.toMatchObject({
    reason: "This needs a connection. Please try again when you are online.",
  });
  // The one dispatch is the flash; the action itself is never reached.
  expect(dispatch).toHaveBeenCalledOnce();
});

test("exhibitors hear of a visit once a second, and only of visitors who show themselves", () => {
  vi.useFakeTimers();
  setCookieScope({ communityId: "community" });
  getCollection(C.MEETINGS).table.insert({ _id: "talk", organizationIds: ["a", "b", "c"] });
  const profiles = getCollection(C.PEOPLE_PROFILES).table;
  profiles.insert({
    _id: "p",
    personId: "hidden",
    communityId: "community",
    membership: { isVisible: false },
  });
  const page = { systemPageType: TYPES.MEETING_DETAILS };
  const router = { params: { meetingId: "talk" } };
  const visited = () => call.mock.calls.map(([, { organizationId }]) => organizationId);
  visit(router, "ada", page);
  visit(router, "ada", page);
  // Time stands still between the two visits, so the second is dropped: three calls, not six.
  expect(visited()).toEqual(["a", "b", "c"]);
  for (const [person, at] of [
    ["hidden", page],
    ["ada", { systemPageType: TYPES.ATTENDEES }],
  ] as const) {
    // Two seconds outlast the debounce, so these visits are refused for the hidden profile and the
    // page type, not for coming too soon.
    vi.advanceTimersByTime(2000);
    visit(router, person, at);
  }
  expect(visited()).toHaveLength(3);
  vi.advanceTimersByTime(2000);
  // Here the organization comes from the route, without a meeting.
  visit({ params: { organizationId: "d" } }, "ada", { systemPageType: TYPES.ORGANIZATION_DETAILS });
  expect(visited().at(-1)).toBe("d");
});
