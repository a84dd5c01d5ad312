/*
 * Creates a second, one-day online event under an existing account, in two stages.
 * `writeSisterEvent` writes the community, its site, its people and its programme synchronously
 * and leaves `isCreatingTemplate` set. `openSisterEvent` later finds the event by account and
 * slug, takes that flag as its cue, stores two pages with special content and then has the default
 * pages created. The first stage relies on data of the main event: the users' addresses and the
 * organisation "Rainwell" are looked up within the account.
 */
import { ADMINISTRATOR, EXHIBITOR, type ExamplePerson } from "imports/startup/server/example-event/people";
import type Community from "korvessa-collections/models/communities/community";
import {
  Attribute,
  FilesList,
  JoinTradeShowButton,
  OrganizationDetail,
  OrganizationHeaderBanner,
  PageHeader,
  People,
} from "korvessa-collections/obj-factories/widget-configs/defaults";
import { groupOf } from "korvessa-collections/obj-factories/widget-configs/defaults/group/group";
import { ofType } from "korvessa-collections/obj-factories/widget-configs/defaults/widget-config";
import { createPages } from "korvessa-collections/templates/defaults/create-pages";
import { EventApp } from "korvessa-collections/templates/defaults/layouts";
import { inStyle, styledContentOf } from "korvessa-collections/templates/defaults/pages/content";
import { MeetingVirtualDetails } from "korvessa-collections/templates/defaults/pages/meetings";
import { OrganizationDetails } from "korvessa-collections/templates/defaults/pages/organizations";
import { storePage } from "korvessa-collections/templates/defaults/store-page";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { defineFactory } from "korvessa-utilities/common/factories";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { FILE_TYPES } from "korvessa-utilities/constants/files";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { STYLE_SETTINGS } from "korvessa-utilities/constants/style-settings";
import { THEMES } from "korvessa-utilities/constants/themes";
import WIDGETS from "korvessa-utilities/constants/widgets";

/**
 * `STYLE_SETTINGS` is renamed to `STYLES` because the constants of the same name are imported
 * above.
 */
const {
  COMMUNITIES,
  FILES,
  IMAGES,
  MEETINGS,
  MEETINGS_ROLES,
  ORGANIZATIONS,
  ORGANIZATIONS_PROFILES,
  PAGES,
  PEOPLE_PROFILES,
  PROFILES_ATTRIBUTES,
  SITES,
  STYLE_SETTINGS: STYLES,
  USERS,
} = COLLECTIONS_NAMES;

export const SISTER_SLUG = "harbour-online";

/**
 * The slug alone is not enough as a key here: the search is limited to the account, so the same
 * slug under another account is not picked up.
 */
const findSister = (accountId: string): Community | undefined =>
  getCollection(COMMUNITIES).findOne({ accountId, slug: SISTER_SLUG });

/** Those who come to both events, by their addresses. All others are told that they are not registered. */
const MEMBERS: readonly (readonly [email: string, person: ExamplePerson])[] = [
  ["tomas@example.com", EXHIBITOR],
  ["grace@example.com", ADMINISTRATOR],
];

/** Another event of the same organisers, which takes place on the net. Its users are there already. */
export function writeSisterEvent(accountId: string, timeZone: string): void {
  // Midnight in the event's time zone, three weeks from today. Moments change in place, which is
  // why `endsAt` below works on a clone: without it, `day` would already stand at the end of the
  // day when it is passed to `writeProgramme`.
  const day = moment().tz(timeZone).startOf("day").add(3, "weeks");
  const theme = THEMES.BLUE_ROCK;
  const communityId = getCollection(COMMUNITIES).insert(
    {
      accountId,
      name: "Harbour Online Day",
      description: "What became of last year’s plans, told by those who carried them out. From your desk.",
      location: "Online",
      slug: SISTER_SLUG,
      theme,
      timeZone,
      startsAt: day.toDate(),
      endsAt: day.clone().endOf("day").toDate(),
      visibleOnContainer: true,
      hasLaunched: true,
      peopleProfileDefaults: { isVisible: true },
    },
    { sampleData: false, hasOwnContent: true },
  );
  const logoImageId = getCollection(IMAGES).insert({ communityId, url: "/example-event/logo-online.svg" });
  // The logo can only be set now, since its image carries the id of the community inserted above.
  // `isCreatingTemplate` is the flag without which `openSisterEvent` returns at once.
  getCollection(COMMUNITIES).table.update(
    { _id: communityId },
    {
      $set: { logoImageId, isCreatingTemplate: true },
      // It brings a page of its own for organisations.
      $pull: { features: COMMUNITY_FEATURES.TALK_NOW.value },
    },
  );
  getCollection(STYLES).insert({ communityId, type: STYLE_SETTINGS.GLOBAL, theme: {} });
  // The site is built for this community and theme; `openSisterEvent` later asks for the
  // community's default site and stores no page of its own without one.
  getCollection(SITES).insert(EventApp.build({}, { scope: { communityId, theme } }));
  // The inner call runs first, so the people exist before the programme names them as speakers.
  writeProgramme(communityId, accountId, writePeople(communityId, accountId), day.toDate());
  // Comes after the programme and the people, since the update reaches only rows that exist by
  // then. Without `multi`, just one row in each collection would be marked.
  for (const name of [MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES])
    getCollection(name).table.update({ communityId }, { $set: { isSample: true } }, { multi: true });
}

const writePeople = (communityId: string, accountId: string): string[] =>
  MEMBERS.map(([email, { firstName, lastName, title, companyName }]) => {
    const names = { firstName, lastName };
    const membership = {
      isVisible: true,
      isAdmin: email === "grace@example.com",
      firstRegisteredAt: new Date(),
    };
    const profile = { ...names, title, companyName, membership };
    // The address identifies the user within the account, so it has to match the one used for the
    // main event for both events to share a user. The names are passed twice, within the profile
    // and on their own.
    return getCollection(USERS).findOrCreatePersonProfile({ accountId, communityId, email }, profile, names)
      .personId;
  });

function writeProgramme(communityId: string, accountId: string, people: readonly string[], day: Date): void {
  const name = "Rainwell";
  // The organisation belongs to the account and is shared by both events; only its profile,
  // inserted next, belongs to this community. It therefore has to be written before this function
  // runs.
  const organizationId = getCollection(ORGANIZATIONS).findOne({ accountId, name })?._id;
  const description = "<p>Ask us about dry cellars, live from our workshop.</p>";
  getCollection(ORGANIZATIONS_PROFILES).insert({
    communityId,
    organizationId,
    name,
    description,
    membership: { isVisible: true },
  });
  const speaker = getCollection(MEETINGS_ROLES).findRolesIdsByKey([communityId], ROLES_KEYS.SPEAKER);
  // Shared by both meetings: `day` is midnight, so nine hours later is 9:00 on an ordinary day.
  // With 60 and 480 minutes, the talk ends at 10:00 and the workshop stream at 17:00.
  const plan = { communityId, startsAt: moment(day).add(9, "hours").toDate(), enabledForVirtualVideos: true };
  // `_peopleRoles` is keyed by person id, so two people give two entries with the same speaker
  // roles. The returned id ties the file below to this meeting.
  const _meetingId = getCollection(MEETINGS).insert({
    ...plan,
    name: "One year after: what the quay has taught us",
    description: "<p>Forty benches, two floods and one very stubborn crane.</p>",
    duration: 60,
    _peopleRoles: Object.fromEntries(people.map((personId) => [personId, { rolesIds: speaker }])),
  });
  getCollection(FILES).insert({
    communityId,
    _meetingId,
    name: "The quay in numbers",
    url: "/example-event/quay.pdf",
    filename: "quay.pdf",
    mimetype: "application/pdf",
    type: FILE_TYPES.FILE_UPLOADED,
  });
  getCollection(MEETINGS).insert({
    ...plan,
    name: "Rainwell, live from the workshop",
    description,
    duration: 480,
    isChildTradeShow: true,
    organizationIds: [organizationId],
  });
}

/**
 * Gives the event the default pages. Those of sessions and organisations are made of the widgets that can only stand
 * there, and stand on no default page.
 */
export async function openSisterEvent(accountId: string): Promise<void> {
  const event = findSister(accountId);
  // Covers two cases: there is no sister event, or its flag is no longer set. Either way nothing
  // is written.
  if (!event?.isCreatingTemplate) return;
  const { _id: communityId } = event;
  const site = getCollection(SITES).findDefault(communityId);
  // The id differs from event to event, so the attribute that shows a meeting's description is
  // looked up by name within this community.
  const attributeId = getCollection(PROFILES_ATTRIBUTES).findOne({
    communityId,
    collectionName: MEETINGS,
    name: "description",
  })?._id;
  // The webinar stands outside the group, so the maximum width and side padding apply to the
  // description, the people and the files, but not to it.
  const session = styledContentOf(
    ofType(WIDGETS.ZEMLO_WEBINAR),
    inStyle(groupOf(defineFactory(Attribute).attr("attributeId", attributeId), People, FilesList), {
      contentMaxWidth: "1170px",
      paddingLeft: "15px",
      paddingRight: "15px",
    }),
  );
  const organisation = styledContentOf(
    OrganizationHeaderBanner,
    PageHeader,
    JoinTradeShowButton,
    OrganizationDetail,
  );
  // Each entry pairs the page type to look for with the page factory to store and the content to
  // give it. `as const` keeps them as tuples, so the loop below gets an exact type for each
  // position.
  const own = [
    ["MEETING_VIRTUAL_DETAILS", MeetingVirtualDetails, session],
    ["ORGANIZATION_DETAILS", OrganizationDetails, organisation],
  ] as const;
  // Both pages are stored in one atomic step. A page type that the community already has is
  // skipped, so running this again does not store it twice. `createPages` is asynchronous and is
  // awaited after this block has ended.
  atomic(() => {
    for (const [systemPageType, page, content] of own)
      if (site && !getCollection(PAGES).findOne({ communityId, systemPageType }))
        storePage(defineFactory(page).option("content", content), event, site);
  });
  await createPages(event);
}
