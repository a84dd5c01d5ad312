/*
 * Checks what a community works out from its own fields and from records around it: addresses,
 * push settings, global style, players and search entries. Each test starts with a new store, and
 * most records are inserted without hooks, so that a result comes from the method under test.
 * Communities are read again before each check, as an earlier copy would not show later updates.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { beforeEach, expect, test, vi } from "vitest";

const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
const accounts = getCollection(COLLECTIONS_NAMES.ACCOUNTS);
const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
const styleSettings = getCollection(COLLECTIONS_NAMES.STYLE_SETTINGS);
const metadata = getCollection(COLLECTIONS_NAMES.NATIVE_APPS_BUILD_METADATA);
const noHooks = { noHooks: true };

beforeEach(() => {
  testStore();
  vi.spyOn(console, "log").mockReturnValue(undefined);
});

/**
 * Without an account given, each community gets one of its own and so shares nothing with others.
 */
function insert(fields: object, accountId = randomId()) {
  const id = communities.insert({ accountId, ...fields }, noHooks);
  const find = () => communities.findOne(id) ?? expect.fail("The community is gone");
  return { id, find };
}

test("a community says where it is found", () => {
  const { find } = insert({ slug: "fair", domain: "fair.localhost", websiteEnabled: true });
  const local = { appHost: "localhost:3000" };
  // A community with a domain outside the app's host; its address is expected to leave
  // events.example aside.
  const own = insert({ domain: "www.fair.org", websiteEnabled: true }).find();
  // The same community has two addresses: its website's by default, and its app's when EVENT_APP
  // is asked for. forceSSL turns http into https, and the port of the local host is kept.
  expect([
    find().appHost(local),
    find().appHost({ ...local, forceSSL: true }, "EVENT_APP"),
    own.appHost({ appHost: "events.example" }),
  ]).toEqual(["http://fair-website.localhost:3000", "https://fair.localhost:3000", "http://www.fair.org"]);
});

test("communities without an app of their own send messages through their account's", () => {
  const accountId = randomId();
  // Both share one account, which is what leads from the fair to the container.
  const [fair, container] = [insert({}, accountId), insert({ type: "ACCOUNT_CONTAINER" }, accountId)];
  expect(fair.find().getPushNotificationSettings()).toEqual({});
  const pushNotifications = { appId: "container", apiKey: "secret" };
  metadata.insert({ communityId: container.id, pushNotifications });
  // The settings name the community they were found at, so the fair's answer carries the
  // container's id.
  const shared = { ...pushNotifications, communityId: container.id };
  expect([fair, container].map(({ find }) => find().getPushNotificationSettings())).toEqual([shared, shared]);
  // Once the fair has settings of its own, they win over the container's, and nothing of the two
  // is mixed.
  metadata.insert({ communityId: fair.id, pushNotifications: { appId: "fair", apiKey: "own" } });
  expect(fair.find().getPushNotificationSettings()).toEqual({
    appId: "fair",
    apiKey: "own",
    communityId: fair.id,
  });
});

test("the global style is the chosen one, else the only one, else none, as soon as it changes", () => {
  // A fixed date, since the style made up for a community without any is expected to take it as
  // its updatedAt.
  const createdAt = new Date("2030-01-01");
  const { id, find } = insert({ createdAt });
  expect(find().getGlobalStyleSetting()).toMatchObject({
    _id: id,
    type: "Global",
    styles: {},
    updatedAt: createdAt,
  });
  const style = { communityId: id, type: "Global" };
  // A single style counts without being chosen.
  const only = styleSettings.insert(style);
  expect(find().getGlobalStyleSetting()._id).toBe(only);
  // With two styles only globalStyleSettingId can decide. The answer has to change at once, so one
  // remembered from the check above would fail here.
  const chosen = styleSettings.insert(style);
  communities.update(id, { $set: { globalStyleSettingId: chosen } }, noHooks);
  expect(find().getGlobalStyleSetting()._id).toBe(chosen);
});

test("everybody plays, until a filter says who does; points are earned while the game lasts", () => {
  const { id, find } = insert({ features: ["GAMIFICATION"], gameSettings: { activityRules: {} } });
  const [ada, bob] = ["Ada", "Bob"].map((firstName) =>
    profiles.insert({ personId: randomId(), communityId: id, firstName }, noHooks),
  );
  // Asks again for both at each call, so the same question can be put before and after the filter
  // changes.
  const players = () => [ada, bob].map((profile = "") => find().isPlayerInGame(profile));
  expect(players()).toEqual([true, true]);
  const filters = getCollection(COLLECTIONS_NAMES.FILTERS);
  const called = (value: string) => ({ field: "firstName", fieldKey: "firstName", value, comparator: "$eq" });
  const filterId = filters.insert({
    name: "Players",
    communityId: id,
    isGamePlayerSelector: true,
    searchBy: [called("Ada")],
  });
  expect(players()).toEqual([true, false]);
  // Disjunctive means that one condition is enough: nobody is called Eve, but Bob gets in by the
  // second. If both had to hold, nobody would play.
  filters.update(filterId, { $set: { searchBy: [called("Eve"), called("Bob")], disjunctive: true } });
  expect(players()).toEqual([false, true]);

  const isOpen = (dates: object) => {
    // Replaces the whole of gameSettings, so that no date from the span before is left over.
    communities.update(id, { $set: { gameSettings: { activityRules: {}, ...dates } } }, noHooks);
    return find().canGamifyAction();
  };
  const [before, after] = [new Date(Date.now() - 60_000), new Date(Date.now() + 60_000)];
  // No dates means always open, and a span around now is open; a game that starts in a minute or
  // ended a minute ago is closed.
  const spans = [{}, { startsAt: before, endsAt: after }, { startsAt: after }, { endsAt: before }];
  expect(spans.map(isOpen)).toEqual([true, true, false, false]);
  // Ada and Bob were inserted without hooks, so the count is asked for here by hand.
  find().updateCounts();
  expect(find().profilesCount).toBe(2);
});

test("support finds a community by its customer and by who looks after them", () => {
  const happinessOwnerId = getCollection(COLLECTIONS_NAMES.USERS).insert(
    { accountId: randomId(), username: "eve", emails: [{ address: "eve@example.org" }] },
    noHooks,
  );
  // Inserted with hooks, unlike the records around it, since the check below reads the stored
  // _searchCache.
  const accountId = accounts.insert({ companyName: "Acme", happinessOwnerId });
  const { id, find } = insert({ name: "Spring Fair" }, accountId);
  // The stored text is in lower case, the id of the owner included, so the expected value has to
  // be lowered too.
  expect(accounts.findOne(accountId)?._searchCache).toEqual([
    { _id: accountId, ref: "accounts", value: `acme ${happinessOwnerId.toLowerCase()}` },
  ]);
  // The community was inserted without hooks, so its entries are built by a direct call. They come
  // in order: itself, its customer, and the user who looks after the customer.
  expect(
    find()
      .buildSearchCache()
      .map(({ _id, ref }) => [_id, ref]),
  ).toEqual([
    [id, "communities"],
    [accountId, "accounts"],
    [happinessOwnerId, "users"],
  ]);
  expect(
    accounts
      .findOne(accountId)
      ?.communities()
      .map(({ _id }) => _id),
  ).toEqual([id]);
});
