/*
 * Runs the feature hooks on a test store and checks the data they leave behind. The collections
 * here note in `asked` which records they were told to process, so a test can compare both the
 * stored records and the calls. Each test starts with a new store, an empty `asked` and one
 * community.
 */
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { testStore } from "korvessa-platform/store/testing";
import {
  autoSchedulerCompletionTemplate,
  runFeatureHooks,
} from "korvessa-utilities/constants/community-feature-hooks";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { beforeEach, expect, test, vi } from "vitest";

const communityId = "event";
const community = { communityId, accountId: "account" };

const asked: unknown[] = [];

/** The operations that collections above this layer add. */
class AskedCollection extends DocumentCollection {
  markToProcessTradeShows = (selector: Selector) => asked.push(selector);
  updateQrCodeUrl = (id: string) => asked.push(id);
  /**
   * Writes to the person of the given user, so that a second run finds the hash in place.
   */
  updateEmailHash = (userId: string, address: string) =>
    this.update({ userId }, { $set: { emailHash: `hash of ${address}` } });
}

beforeEach(() => {
  testStore();
  // Emptied in place, because the collections' methods push to this same array.
  asked.length = 0;
  for (const name of Object.values(COLLECTIONS_NAMES)) new AskedCollection(name);
  // Organizations update their code through a method of the record itself, which the transform
  // adds. This comes after the loop so that it replaces the collection made there.
  new DocumentCollection(COLLECTIONS_NAMES.ORGANIZATIONS, {
    transform: (organization) => ({ ...organization, updateQrCodeUrl: () => asked.push(organization._id) }),
  });
  // The scanning hook gives up when its community is gone, and the check-in hook needs a record to
  // update.
  getCollection(COLLECTIONS_NAMES.COMMUNITIES).insert({ _id: communityId });
});

const all = (name: string): unknown[] => getCollection(name).find({}).fetch();

/**
 * An empty list on one side makes every given feature count as changed.
 */
const enable = (...features: string[]) => runFeatureHooks(community, [], features);
const disable = (...features: string[]) => runFeatureHooks(community, features, []);

test("a trade show has its page, its host role and its meetings, however often it is switched on", () => {
  getCollection(COLLECTIONS_NAMES.PAGES).insert({
    _id: "page",
    communityId,
    systemPageType: "ORGANIZATIONS",
  });
  getCollection(COLLECTIONS_NAMES.SITES).insert({ _id: "site", communityId });
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS);
  meetings.insert({ _id: "show", communityId, isTradeShow: true });
  meetings.insert({ _id: "removed", communityId, isTradeShow: true, removedAt: new Date() });
  meetings.insert({ _id: "other", communityId: "other", isTradeShow: true });

  enable("TRADE_SHOW");
  // The second run finds the route and the role and adds neither. It returns at the role, before
  // the meetings, so the show is marked only once.
  enable("TRADE_SHOW");
  const route = { communityId, pageId: "page", siteIds: ["site"], route: "/trade-show/organizations" };
  expect(all(COLLECTIONS_NAMES.PAGE_ROUTES)).toEqual([{ _id: expect.any(String), ...route }]);
  expect(all(COLLECTIONS_NAMES.MEETINGS_ROLES)).toMatchObject([{ communityId, key: "tradeShowHost" }]);
  // The removed meeting and the one of the other community are passed over.
  expect(asked).toEqual([{ _id: "show" }]);

  const slots = getCollection(COLLECTIONS_NAMES.MEETINGS_TIME_SLOT_SETS);
  slots.insert({ _id: "bound", communityId, meetingId: "show" });
  slots.insert({ _id: "free", communityId });
  disable("TRADE_SHOW");
  expect(all(COLLECTIONS_NAMES.PAGE_ROUTES)).toEqual([]);
  // Only slot sets bound to a meeting go; the free one has no `meetingId`.
  expect(all(COLLECTIONS_NAMES.MEETINGS_TIME_SLOT_SETS)).toMatchObject([{ _id: "free" }]);
  // Switching off doesn't look at `removedAt`, so the removed meeting loses its flag as well.
  expect(meetings.find({ isTradeShow: true }).fetch()).toMatchObject([{ _id: "other" }]);
});

test("check-in is switched as a whole, and only where its feature changes", () => {
  const read = () => getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  enable("CHECK_IN");
  expect(read()).toMatchObject({ isAgendaCheckInEnabled: true, isEventCheckInEnabled: true });
  // `CHECK_IN` is on both sides, so neither of its hooks runs, and `SURVEYS` has no hooks.
  runFeatureHooks(community, ["CHECK_IN"], ["CHECK_IN", "SURVEYS"]);
  disable("CHECK_IN");
  expect(read()).toMatchObject({ isAgendaCheckInEnabled: false, isEventCheckInEnabled: false });
});

test("the auto scheduler gets its campaign once, and is switched on even if that fails", () => {
  const [log, warn, error] = (["log", "warn", "error"] as const).map((name) =>
    vi.spyOn(console, name).mockReturnValue(),
  );
  // This must run before a template is provided: the missing builder makes the hook fail, and it
  // logs the error instead of throwing.
  enable("AUTO_SCHEDULE");
  expect(error).toHaveBeenCalledWith("Could Not Create Template", communityId);

  autoSchedulerCompletionTemplate.provide((id, layouts) => ({
    communityId: id,
    isSystem: true,
    status: "template",
    name: "Auto Scheduler Completion Notification",
    layouts: layouts.length,
  }));
  enable("AUTO_SCHEDULE");
  enable("AUTO_SCHEDULE");
  expect(all(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGNS)).toMatchObject([{ communityId, layouts: 0 }]);
  // Each of the three runs logs its start; only the last finds a campaign and warns.
  expect([log?.mock.calls.length, warn?.mock.calls.length]).toEqual([3, 1]);
  vi.restoreAllMocks();
});

test("scanning gets hashes, codes and a place for phone numbers, unless all people have their hash", () => {
  // The hook waits 100 milliseconds before it works, so the test moves the clock itself.
  vi.useFakeTimers();
  const people = getCollection(COLLECTIONS_NAMES.PEOPLE);
  people.insert({ _id: "p1", userId: "u1" });
  const users = getCollection(COLLECTIONS_NAMES.USERS);
  users.insert({ _id: "u1", accountId: "account", emails: [{ address: "a@b.c" }] });
  // This user has a code and no address, so there is nothing to do for it.
  users.insert({ _id: "u2", accountId: "account", qrCodeUrl: "/code" });
  getCollection(COLLECTIONS_NAMES.ORGANIZATIONS).insert({ _id: "o1", accountId: "account" });

  enable("LEAD_RETRIEVAL");
  vi.advanceTimersByTime(100);
  // Users come before organizations, and u2 is absent because it has its code.
  expect(asked).toEqual(["u1", "o1"]);
  expect(people.findOne("p1")).toMatchObject({ emailHash: "hash of a@b.c" });
  expect(all(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES)).toMatchObject([
    { communityId, collectionName: "people-profiles", type: "PhoneNumber" },
  ]);

  // With the attribute gone, a full second run would insert it again. It stays away because p1 now
  // has a hash, and the hook stops when no person lacks one.
  getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).remove({});
  enable("LEAD_RETRIEVAL");
  vi.advanceTimersByTime(100);
  expect(all(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES)).toEqual([]);
  vi.useRealTimers();
});
