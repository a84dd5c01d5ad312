/*
 * Mounts data containers on a page where member A is signed in and checks the props that reach the
 * view inside them. The table pairs a composer with the props it is given and the props expected
 * back. One shared test body mounts each row through show and polls until the data has arrived.
 * The tests after the table cover what a table row cannot express: values computed for cards,
 * views that lack an id, an id of the wrong form and an unknown site. Visiting and signing in are
 * awaited at the top level, so both are done before any row is built or run.
 */
import store from "imports/ui/store";
import { labelsByLabelSetId } from "korvessa-ui/containers/helpers/labels/by-label-set-id-data";
import labelsForProfile from "korvessa-ui/containers/helpers/labels/for-profile-data";
import { mapByLocationData } from "korvessa-ui/containers/helpers/maps/by-location";
import { mapWithRelatedData } from "korvessa-ui/containers/helpers/maps/for-related-data";
import * as meetings from "korvessa-ui/containers/helpers/meetings";
import { meetingsByHasMembership } from "korvessa-ui/containers/helpers/meetings/by-has-membership";
import { meetingsByMembershipUpcoming } from "korvessa-ui/containers/helpers/meetings/by-membership-upcoming";
import { meetingsByOrganizationId } from "korvessa-ui/containers/helpers/meetings/by-organization";
import { meetingsBySpeaker } from "korvessa-ui/containers/helpers/meetings/by-speaker";
import { timeSlotSetsOfCommunity } from "korvessa-ui/containers/helpers/meetings/time-slot-sets/by-current-community-data";
import { withChildrenData } from "korvessa-ui/containers/helpers/meetings/with-children-data";
import { withOrganization } from "korvessa-ui/containers/helpers/organizations";
import { organizationsMembershipsByPeopleIds } from "korvessa-ui/containers/helpers/organizations/membership/by-people-ids";
import { forMeetingMembershipsData } from "korvessa-ui/containers/helpers/people";
import { byPeopleIdsData } from "korvessa-ui/containers/helpers/people/profiles/by-people-ids-data";
import recipient from "korvessa-ui/containers/helpers/people/profiles/by-recipient-id";
import { forPersonData } from "korvessa-ui/containers/helpers/profiles";
import { locationsBySearchDataForPrivateMeeting } from "korvessa-ui/containers/helpers/resources/locations/by-search-data";
import byCurrentCommunityData from "korvessa-ui/containers/helpers/by-current-community-data";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Prepared } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import siteAware from "korvessa-ui/containers/helpers/site-aware";
import { getCollection } from "korvessa-platform/collection/registry";
import { visitWithPage } from "korvessa-ui/containers/testing/member";
import { SITES } from "korvessa-utilities/constants/sites";
import { compose } from "korvessa-ui/util/compose/composer";
import type { ComponentType } from "korvessa-vendor/react";
import { expect, test, vi } from "vitest";

/**
 * This has to come first, because id turns the fixtures' names into document ids and the table
 * below calls it while it is being built.
 */
const { id, page, show, signInAs } = await visitWithPage();
// Several rows depend on who reads: the note on the talk and the agenda's "A dines" are expected
// because A is the reader.
await signInAs("A");

/**
 * The table's test adds this to the props of every row, so the rows do not repeat it.
 */
const communityId = id("communityId");
const [a, b, c] = ["person A", "person B", "person C"].map(id);
/**
 * Bare objects with an _id stand for whole meetings in the rows on memberships. The first one, the
 * talk, is also used alone where a single meeting is needed.
 */
const sessions = [{ _id: id("talk") }, { _id: id("dinner") }];

/**
 * Gives composers with different needs one common type, so that they fit in one table. The price
 * is that the compiler does not check a row's given props against what its composer needs.
 */
type Step = (view: ComponentType<object>) => ComponentType<object>;

/**
 * labelsForProfile reads attributes from the local collection but does not subscribe to them, and
 * it drops labels that no attribute offers. The rows on a record's labels therefore put this
 * container before it; with no attributes loaded they would get no labels.
 */
const attributes = byCurrentCommunityData({
  collection: COLLECTIONS_NAMES.PROFILES_ATTRIBUTES,
  propName: "attributes",
  publicationName: "profiles/attributes#byCollectionName",
  queryBuilder: "collectionName",
  shouldBlock: true,
})({ filter: { collectionName: COLLECTIONS_NAMES.MEETINGS } });

/** What each brings to the member A. */
const cases: readonly (readonly [title: string, composer: Step, given: object, brought: object])[] = [
  [
    "a meeting with its people as they were entered, its place, hosts and the reader's note",
    meetings.byIdData(),
    { meetingId: id("talk") },
    {
      meeting: "talk",
      location: "hall",
      memberships: ["C listens", "B speaks", "A speaks", "J helps"],
      profiles: ["C", "B", "A", "J"],
      organizationProfiles: ["Acme here"],
      note: "note",
    },
  ],
  [
    "a meeting's people by last name, where no order was entered",
    meetings.byIdData(),
    { meetingId: id("past") },
    { memberships: ["A was there", "D was there"], profiles: ["A", "D"] },
  ],
  [
    "meetings of the reader and of whom he invites, without those that were declined",
    meetingsByHasMembership({ excludeDeclined: true }),
    { personId: a, recipientsIds: [a, c] },
    { meetings: expect.arrayContaining(["talk", "dinner", "past"]), recipientMeetings: ["talk"] },
  ],
  [
    "the next meetings, the soonest first",
    meetingsByMembershipUpcoming({ propName: "next" }),
    { personId: a },
    { next: ["talk", "dinner"], extraMeetingsCount: 0 },
  ],
  [
    "an organisation's meetings",
    meetingsByOrganizationId(),
    { organizationId: id("Acme") },
    { meetings: ["past", "talk"] },
  ],
  [
    "those that have not ended",
    meetingsByOrganizationId({ organizationPropName: "host", hideEndedMeetings: true }),
    { host: id("Acme") },
    { meetings: ["talk"] },
  ],
  ["a speaker's meetings", meetingsBySpeaker(), { personId: b }, { meetings: ["talk"] }],
  [
    "a speaker's meetings inside another one, and none where they listen",
    meetingsBySpeaker({ speakerPropName: "who" }),
    { who: id("person D") },
    { meetings: ["dinner"] },
  ],
  [
    "the meetings inside another one",
    withChildrenData,
    { parentId: id("talk") },
    { meetings: ["dinner"], meetingsCount: 1, meetingsCountIgnoringSearchBy: 1 },
  ],
  [
    "an agenda's memberships: the reader's and the speakers'",
    meetings.membershipsHelpers.byAgenda(),
    { personId: a, meetings: sessions, roles: [{ _id: id("speaker") }] },
    { memberships: expect.arrayContaining(["A speaks", "B speaks", "A dines"]) },
  ],
  [
    "who has a role in a meeting",
    meetings.membershipsHelpers.forMeetingsAndRolesData(),
    { meeting: sessions[0], role: { _id: id("attendee") } },
    { memberships: ["C listens"] },
  ],
  [
    "an organisation with its profile and place",
    withOrganization({ profilePropName: "organizationProfile" })(),
    { params: { organizationId: id("Acme") } },
    { organization: "Acme", organizationProfile: "Acme here", location: "hall" },
  ],
  [
    "for whom people work",
    organizationsMembershipsByPeopleIds({ filterProps: ["peopleIds"] }),
    { peopleIds: [c] },
    { memberships: ["staff"] },
  ],
  [
    "the people of memberships",
    forMeetingMembershipsData(),
    { memberships: [{ personId: b }], accountId: id("accountId") },
    { people: ["person B"] },
  ],
  [
    "profiles by terms that the screen makes of its properties",
    byPeopleIdsData({
      // The container searches by peopleIds while the screen's property is called recipientsIds.
      // Given recipientsIds of [b], the terms become peopleIds of [b], and the profile "B" comes
      // back.
      filterBy: ({ recipientsIds }: Readonly<{ recipientsIds?: string[] }>) => ({ peopleIds: recipientsIds }),
    }),
    { recipientsIds: [b] },
    { profiles: ["B"] },
  ],
  ["a recipient", recipient(), { recipientId: b }, { recipient: "B" }],
  ["a person's profile", forPersonData(), { person: { _id: b } }, { profile: "B" }],
  [
    "labels of a set, the most used first",
    labelsByLabelSetId()(),
    { labelSetId: id("tracks") },
    { labels: ["blue", "red"] },
  ],
  [
    "a record's labels in the order that it gives them",
    compose(attributes, labelsForProfile({ profileField: "session" })()),
    { session: { labelsIds: [id("blue"), id("red")] } },
    { labels: ["blue", "red"] },
  ],
  [
    "and in another one",
    compose(attributes, labelsForProfile({ profileField: "session" })()),
    { session: { labelsIds: [id("red"), id("blue")] } },
    { labels: ["red", "blue"] },
  ],
  [
    "a record's labels, and which of them mark it",
    compose(attributes, labelsForProfile({ profileField: "session" })()),
    { session: { labelsIds: [id("red")] } },
    { attributes: ["track", "topic"], labels: ["red"], colorCodingLabels: ["red"], ribbonLabels: [] },
  ],
  [
    "the map on which a place is marked",
    mapByLocationData(),
    { locationId: id("hall") },
    { map: "plan", feature: "mark", location: "hall" },
  ],
  [
    "a map with what is to be found on it",
    mapWithRelatedData(),
    { mapId: id("plan") },
    {
      mapsFeatures: ["mark"],
      mapsFeaturesRelated: {
        [id("mark")]: { locations: ["hall"], organizations: ["Acme here"], meetings: ["talk"] },
      },
    },
  ],
  [
    "places for private meetings, with what else is there",
    locationsBySearchDataForPrivateMeeting()(),
    {},
    { locations: ["hall"], locationsRelated: { [id("hall")]: { organizations: ["Acme here"] } } },
  ],
];

// The title fills the %s in the test's name and is not needed in the body, hence the underscore.
test.each(cases)("%s", async (_, composer, given, brought) => {
  // The row's props are spread last, so a row could replace the community with its own. What show
  // returns is a function that reads the latest props, with records reduced to short names such as
  // "talk".
  const last = show(composer, { communityId, ...given });
  // Data arrives after the first draw, so the check is repeated until it holds. Props that a row
  // does not list are ignored, but a plain array must agree in length and order: "next" has to be
  // talk and then dinner. Rows where the order does not matter use arrayContaining.
  await vi.waitFor(() => expect(last()).toMatchObject(brought));
});

test("what cards show of a meeting: not those whose role keeps them off cards", async () => {
  // Records what every draw shows, since the prepared meetings hold computed values that the short
  // names of show would not reveal.
  const seen = vi.fn();
  // The meetings have to be loaded before prepareData can work on them. Hiding ended meetings
  // matters too: Acme has both "past" and "talk", and only the talk may be left to be the first in
  // the list.
  const Cards = compose(
    meetingsByOrganizationId({ hideEndedMeetings: true }),
    meetings.prepareData,
  )(({ meetings: [talk] }: Readonly<{ meetings: readonly Prepared[] }>) => {
    // While the list is still empty there is no talk, and the call records undefined twice, which
    // does not match and so keeps the test waiting. Names are sorted because the order of speakers
    // is not what is tested here.
    seen(
      talk?.speakers.map(({ formattedFullName }) => formattedFullName).toSorted(),
      talk?.tracks.map(({ color }) => color),
    );
    return null;
  });
  page.draw(<Cards communityId={communityId} organizationId={id("Acme")} />);
  // Only the latest draw counts, so incomplete earlier ones do no harm. Of the talk's four people,
  // A and B speak; C, who listens, and J, who helps, must not appear among the speakers.
  await vi.waitFor(() => expect(seen).toHaveBeenLastCalledWith(["A", "B"], ["#ff0000"]));
});

// Nothing is awaited in this test: each result is what the view has right after mounting.
// Undefined means that the view was not drawn, and an empty object that it was drawn without added
// props.
test("without an id or a community some views wait, the others are drawn without the data", () => {
  // Keeps the expected warnings out of the test output and collects them for the check below.
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  const { membershipsHelpers, rolesHelpers } = meetings;
  const results = [
    show(timeSlotSetsOfCommunity()(), {}),
    show(rolesHelpers.byCurrentCommunityData(), {}),
    show(membershipsHelpers.byIdData(), {}),
    show(rolesHelpers.byIdData(), {}),
    show(meetings.byIdsData()(), {}),
  ].map((last) => last());
  // In the order of mounting: time slot sets wait, the community's roles are drawn, a membership
  // by id waits, a role by id is drawn, and meetings by ids wait.
  expect(results).toEqual([undefined, {}, undefined, {}, undefined]);
  // Only the last three containers look up ids, and each warns once, in the order in which they
  // were mounted. The whole list is compared, so an additional warning fails the test as well.
  expect(warn.mock.calls.map(([text]) => text)).toEqual([
    "[membershipByIdData] No ID found for lookup:",
    "[roleByIdData] No ID found for lookup:",
    "[meetingsByIdsData] No IDs found for lookup:",
  ]);
  // The console is shared with the tests that follow, so they get the real function back.
  warn.mockRestore();
});

test("nobody waits for a document that an address cannot name", () => {
  // The result is read at once, without polling, which shows that the view does not wait. Exact
  // equality also shows that no meeting or other value was added to the given props.
  expect(show(meetings.byIdData(), { meetingId: "whatever" })()).toEqual({ meetingId: "whatever" });
});

test("a site that is not known is the community's event app", async () => {
  // Documents go straight into the local tables, so no subscription is needed. The site carries
  // the same communityId as the scope set below, and its type is what makes it the event app.
  getCollection("sites").table.insert({ _id: "app", communityId, type: SITES.EVENT_APP.type });
  getCollection("communities").table.insert({ _id: communityId });
  // No site with the id "unknown" is inserted, so the scope names a community that exists and a
  // site that cannot be found.
  store.dispatch({ type: "AUTH_SET_SCOPE", payload: { communityId, siteId: "unknown" } });
  // Site, community and scope are all in place before mounting, so the first draw can already be
  // checked. The given siteId "unknown" has to be replaced by "app"; other props are allowed.
  expect(show(siteAware(), {})()).toMatchObject({ siteId: "app" });
});
