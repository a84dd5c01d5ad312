/*
 * Draws the cards of people, meetings and organizations from documents that the page itself puts
 * into the client's collections. The theme and the window's width give the style context, then the
 * cache is opened and filled, the store learns the community and the viewer, and the tree is
 * rendered last. The lists find their documents by the one communityId that insert adds. Ids tie
 * the rest together: memberships join people to meetings, and labels reach cards through their
 * label sets.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections";
import { getCollection } from "korvessa-platform/collection/registry";
import "korvessa-styles/base/index.css";
import { wrapper } from "korvessa-styles/styles/global/styles";
import { cards } from "korvessa-styles/styles/shared/cards";
import person from "korvessa-styles/styles/shared/person";
import { styleContextFor } from "korvessa-styles/styles/testing";
import { MeetingCardItem } from "korvessa-ui/components/meetings/card/card";
import { Card } from "korvessa-ui/components/shared/cards/card";
import { OrganizationCard } from "korvessa-ui/components/shared/cards/organization-card";
import { PersonCard } from "korvessa-ui/components/shared/cards/person-card";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { withJssStyles } from "korvessa-ui/composers/with-jss-styles";
import { getCssStyles } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import { CommunityContextProvider } from "korvessa-ui/contexts/community";
import { ScopeProviderContext } from "korvessa-ui/contexts/scope";
import { prepareData } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import { CustomIntlProvider } from "korvessa-ui/i18n/custom-intl-provider";
import { compose } from "korvessa-ui/util/compose/composer";
import { CARD_TYPES } from "korvessa-utilities/constants/card";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { CRUD, GROUPS, SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { THEMES } from "korvessa-utilities/constants/themes";
import "korvessa-vendor/fontawesome-free/index.css";
import "korvessa-vendor/fonts/index.css";
import { Suspense } from "korvessa-vendor/react";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { Provider } from "korvessa-vendor/react-redux";

/** The cards of an event in all that can be the case with them. The address names the theme. */
const communityId = "eventWithCards234";
/**
 * Maya's profile, her memberships and the signed-in person in the store all use this id, so it has
 * to stay one constant.
 */
const viewer = "personWhoLooks234";
/**
 * Read once, so that all meetings are offset from the same instant.
 */
const now = Date.now();
const MINUTE = 60_000;
const LOGO = "/packages/korvessa-styles/images/logo-default.png";

const asked = new URLSearchParams(location.search).get("theme");
/**
 * The comparison is exact, so a missing or misspelt theme in the address falls back to GREENCON.
 */
const theme = Object.values(THEMES).find((name) => name === asked) ?? "GREENCON";
/**
 * The width is read once, at loading: a window of 375 gets the phone's styles and one of 1000 the
 * desk's, and resizing later does not change this context.
 */
const context = styleContextFor(undefined, { theme, isMobile: innerWidth < 600 });
getCssStyles({ jssStyles: wrapper(context), stylesId: "page", stylesVersion: 1 });

openCache();
/**
 * The document is spread last, so a field of its own wins over the shared communityId and
 * updatedAt. The fixed date, one millisecond after the epoch, is the same on every load.
 */
const insert = (name: string, document: Readonly<{ _id: string; [field: string]: unknown }>): void =>
  getCollection(name).table.insert({ communityId, updatedAt: new Date(1), ...document });

// Every key of COMMUNITY_FEATURES is listed, so no part of a card stays away because its feature
// is off. The fixed time zone keeps the community's setting independent of the machine.
insert("communities", {
  _id: communityId,
  name: "Trial",
  theme,
  timeZone: "Europe/Lisbon",
  features: Object.keys(COMMUNITY_FEATURES),
  allowWantToMeetOtherAttendees: true,
});

/**
 * Without a colour the key is left out altogether instead of being stored as undefined, since
 * spreading undefined adds nothing.
 */
const label = (_id: string, labelSetId: string, name: string, color?: string) =>
  insert("labels", { _id, labelSetId, name, ...(color && { color }) });
/**
 * The attribute's own id doubles as its labelSetId. A label made with "tracks" as its set
 * therefore belongs to the attribute "tracks", and renaming one means renaming the other.
 */
const attribute = (_id: string, collectionName: string, flags: object) =>
  insert("profiles-attributes", { _id, collectionName, type: "Labels", labelSetId: _id, ...flags });
insert("labels-labelSets", { _id: "ribbons", name: "Ribbons" });
attribute("ribbons", "people-profiles", { isRibbons: true });
attribute("tracks", "meetings", { isColorCoding: true });
attribute("keywords", "meetings", {});
insert("profiles-attributes", {
  _id: "title",
  collectionName: "people-profiles",
  type: "String",
  name: "title",
});
label("speaker", "ribbons", "Speaker", "#b4451f");
label("sponsor", "ribbons", "First-time sponsor", "#f2c94c");
label("streets", "tracks", "Streets", "#b4451f");
label("water", "tracks", "Water", "#0b6e99");
label("hands", "keywords", "Hands-on");
label("long", "keywords", "A keyword that somebody has typed without ever thinking of its end");
insert("resources-locations", { _id: "hall", name: "Great Hall" });
insert("resources-locations", { _id: "booth", name: "Booth 14" });

/** Without a server nobody is signed in, so here visitors may do everything. */
const role = (_id: string, name: string) => insert("permissions-roles", { _id, name, isSystem: true });
// The permissions below refer to these two roles by _id: "visitor" is who may act, "all" is whom
// it may be done to.
role("visitor", SOURCE_ROLES.ANONYMOUS);
role("all", TARGET_ROLES.ALL);
// One document for each group, with the group's name as its _id, grants all the CRUD values at
// once. A card's menu entry that depends on one of these groups would need its group in this list.
for (const group of [GROUPS.MEETINGS, GROUPS.PRIVATE_MEETINGS, GROUPS.MESSAGES])
  insert("permissions", {
    _id: group,
    group,
    sourceIds: ["visitor"],
    targetIds: ["all"],
    can: Object.values(CRUD),
  });

/**
 * The optional third part is spread over the profile document, so it can hold whatever fields a
 * case needs.
 */
type Someone = readonly [firstName: string, lastName: string, more?: object];
/**
 * The order matters: meetings take their speakers from the front, so speakers: 2 means Ada and
 * Grace. The largest meeting asks for five, which is why at least five people have to stay here.
 * The entries differ in what is missing or very long, down to an empty last name.
 */
const PEOPLE: readonly Someone[] = [
  ["Ada", "Lovelace", { title: "Mathematician", companyName: "Analytical Engines", labelsIds: ["speaker"] }],
  ["Grace", "Okonkwo", { title: "Programme Director", companyName: "Harbour City Forum" }],
  [
    "Ben",
    "Carter",
    { companyName: "Stack Timber", labelsIds: ["speaker", "sponsor"], credentials: "PhD, MBA" },
  ],
  ["Yū", "", {}],
  [
    "Maria-Magdalena Theodora",
    "von Hohenzollern-Sigmaringen y Fernández de Córdoba",
    {
      title: "Deputy Assistant Director for Intermunicipal Cooperation in Questions of Storm Water",
      companyName: "Ministry of Housing, Communities and Local Government of the Northern Provinces",
    },
  ],
  ["Zoe", "Papadakis", { title: "Marine Biologist", picture: { url: LOGO } }],
];
// The index is part of both ids: Ada, at 0, becomes trialPerson02345 with the profile
// trialProfile0234. The loop that adds speakers builds the same person ids again, so both patterns
// have to change together.
PEOPLE.forEach(([firstName, lastName, more], index) => {
  const personId = `trialPerson${index}2345`;
  insert("people-profiles", { _id: `trialProfile${index}234`, personId, firstName, lastName, ...more });
});
const rolesIds = { labelsIds: [], rolesIds: ["attendee"] };
insert("people", { _id: viewer, userId: "userWhoLooks23456" });
// This profile carries the shared communityId too, so Maya matches the query of the People list
// just as the others do.
insert("people-profiles", { _id: "profileWhoLooks23", personId: viewer, firstName: "Maya", ...rolesIds });

// Memberships refer to a role by its _id and not by its key: joined is "attending" or "asked",
// never "attendee" or "unresponded".
insert("meetings-roles", { _id: "speaking", key: "speaker", name: "Speaker" });
insert("meetings-roles", { _id: "attending", key: "attendee", name: "Attendee", isSystem: true });
insert("meetings-roles", { _id: "asked", key: "unresponded", name: "Unresponded", isSystem: true });

/**
 * startsIn counts minutes from the loading of the page and is negative for a meeting already
 * begun. speakers is a number of people, joined the role id of the viewer. These three are taken
 * out before storing; all other fields go into the meeting document as they are.
 */
type Case = Readonly<{ startsIn?: number; speakers?: number; joined?: string; [field: string]: unknown }>;
/**
 * The browser test finds the meetings called "Full" by their name and expects "0/10", so their
 * names, capacity and membershipsCount cannot be changed here alone.
 */
const MEETINGS: readonly Case[] = [
  {
    name: "Ten squares without cars",
    startsIn: -20,
    speakers: 1,
    locationId: "hall",
    labelsIds: ["streets"],
  },
  {
    name: "Parks that may flood, and what a football pitch has to do with the cellar of your grandmother",
    startsIn: 100,
    speakers: 5,
    locationId: "hall",
    labelsIds: ["water", "streets", "hands", "long"],
    joined: "attending",
  },
  {
    name: "Full, with a wait list",
    startsIn: 200,
    capacity: 10,
    membershipsCount: 12,
    enabledForWaitList: true,
  },
  { name: "Full", startsIn: 200, capacity: 10, membershipsCount: 12, locationId: "hall" },
  { name: "Opening", startsIn: 200, mandatory: true, joined: "attending", labelsIds: ["water"] },
  { name: "Coffee with Ada", startsIn: 300, isPrivate: true, speakers: 2, joined: "asked" },
  {
    name: "Live from the harbour",
    startsIn: 5,
    enabledForZEMLO: true,
    meetingZEMLOMode: "WEBINAR",
    speakers: 2,
  },
  { name: "Walk along the quay", startsIn: 400, canceledAt: new Date(), locationId: "hall" },
  { name: "Whenever you like" },
];
MEETINGS.forEach(({ startsIn, speakers = 0, joined, ...fields }, index) => {
  const _id = `trialMeeting${index}234`;
  // The test is for undefined and not for falsiness, so a startsIn of 0 would mean now. With -20
  // the start lies 1,200,000 ms back, and as the duration is 60 the meeting has 40 minutes left.
  const start = startsIn === undefined ? undefined : new Date(now + startsIn * MINUTE);
  // Without a start this is undefined and adds nothing when spread, so "Whenever you like" is
  // stored with neither a date nor the two flags.
  const time = start && { startsAt: start, duration: 60, hasStartDate: true, hasStartTime: true };
  insert("meetings", { _id, ...time, ...fields });
  // The _id joins meeting and person, which allows one membership for each pair. A second role for
  // the same person in the same meeting would have to go into rolesIds, not into another call.
  const take = (personId: string, roleId: string) =>
    insert("meetings-memberships", {
      _id: `${_id}${personId}`,
      meetingId: _id,
      personId,
      rolesIds: [roleId],
    });
  // With speakers: 5 this takes the people 0 to 4. The viewer is not among the numbered people, so
  // the membership added after the loop cannot get the same _id as one of these.
  for (let number = 0; number < speakers; number++) take(`trialPerson${number}2345`, "speaking");
  if (joined) take(viewer, joined);
});

/**
 * The organization's id is the profile's with a 2 at its end, such as "rainwell2". The two differ
 * on purpose of use: the list's key is the profile's _id, while the link is built from
 * organizationId.
 */
const organization = (_id: string, name: string, more: object = {}) =>
  insert("organizations-profiles", { _id, organizationId: `${_id}2`, name, ...more });
organization("rainwell", "Rainwell", {
  locationId: "booth",
  description: "<p>Storm water systems for old towns.</p>",
  labelsIds: ["hands"],
});
// Fifteen characters repeated thirty times make a description of 450, against the single short
// sentence of Rainwell.
organization("lumen", "Lumen & Leaf", { picture: { url: LOGO }, description: "Street lights. ".repeat(30) });
organization(
  "long",
  "The International Association for the Reconstruction of Harbours, Quays and Lighthouses",
);

store.dispatch({ type: "AUTH_SET_SCOPE", payload: { communityId } });
// The viewer counts as logged in for the store, while the permissions above are given to the
// anonymous role. Both are needed for the cards to offer their actions here.
store.dispatch({ type: "AUTH_INIT", payload: { loggedIn: true, personId: viewer } });

type Looks = Readonly<{ styleName: StyleName }>;

/**
 * Within container the later keys win, so the padding and the grid replace what cards(context) may
 * hold under the same names. The classes of person follow container and would replace it if they
 * had a key of that name.
 */
const withCards = compose(
  withJssStyles({
    name: "Cards",
    styles: {
      container: { ...cards(context), padding: 16, "& ul.cards": { display: "grid", gap: 8 } },
      ...person(context),
    },
  }),
  styleNames(),
);

/**
 * Cards hands over the stored documents, and prepareData stands between them and the items drawn
 * here. The item type is taken from the props of MeetingCardItem, so a change there shows up here
 * when types are checked.
 */
const Meetings = prepareData(
  ({
    meetings,
    styleName,
  }: Looks & Readonly<{ meetings: Parameters<typeof MeetingCardItem>[0]["item"][] }>) => (
    <ul className="cards">
      {meetings.map((meeting) => (
        <MeetingCardItem key={meeting?._id} id={meeting?._id} item={meeting} styleName={styleName} showDay />
      ))}
    </ul>
  ),
);

/**
 * The collections are read while rendering and nothing here listens for later changes, so a
 * document inserted after the first render would not by itself bring up a new card.
 */
const Cards = withCards(({ styleName }: Looks) => (
  <div {...styleName("container")}>
    <h2>People</h2>
    <ul className="cards">
      {getCollection("people-profiles")
        .find({ communityId })
        .map((profile) => (
          <li key={profile._id} className="flex-item">
            <Card
              Component={PersonCard}
              type={CARD_TYPES.PERSON}
              className="m-person"
              item={profile}
              linkTo={getUrl("ATTENDEE_DETAILS", { personId: profile.personId })}
            />
          </li>
        ))}
    </ul>
    <h2>Meetings</h2>
    <Meetings meetings={getCollection("meetings").find({ communityId }).fetch()} styleName={styleName} />
    <h2>Organizations</h2>
    <ul className="cards">
      {getCollection("organizations-profiles")
        .find({ communityId })
        .map((profile) => (
          <li key={profile._id} className="flex-item">
            <Card
              Component={OrganizationCard}
              type={CARD_TYPES.ORGANIZATION}
              className="m-organization"
              item={profile}
              linkTo={getUrl("ORGANIZATION_DETAILS", { organizationId: profile.organizationId })}
              shouldShowDescription
              shouldShowTags
            />
          </li>
        ))}
    </ul>
  </div>
));

/**
 * The providers wrap the cards from the outside in: router and store, scope, texts, community.
 * Suspense has no fallback, so the page stays empty while something beneath it is still loading.
 */
const App = withAppRouter({ store })(() => (
  <Suspense>
    <ScopeProviderContext value={{ communityId }}>
      <CustomIntlProvider>
        <CommunityContextProvider>
          <main className="group-layout">
            <Cards />
          </main>
        </CommunityContextProvider>
      </CustomIntlProvider>
    </ScopeProviderContext>
  </Suspense>
));

createRoot(document.body.appendChild(document.createElement("div"))).render(
  <Provider store={store}>
    <App />
  </Provider>,
);
