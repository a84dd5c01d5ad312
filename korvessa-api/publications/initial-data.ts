import { getCollection } from "korvessa-platform/collection/registry";
import { isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { publication } from "korvessa-api/publications/publication";
import { SharedAnswer } from "korvessa-api/utils/access/shared-answer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SCOPE_NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";

const {
  ACCOUNTS,
  COMMUNITIES,
  FILTERS,
  IMAGES,
  MEETINGS_ROLES,
  NAV_LINKS,
  PAGE_ROUTES,
  PAGES,
  PEOPLE,
  PEOPLE_PROFILES,
  PERMISSIONS,
  PERMISSIONS_ROLES,
  SITES,
  STYLE_SETTINGS,
  TERMS,
  USERS,
  WIDGET_CONFIGS,
} = COLLECTIONS_NAMES;

/** What all of a community's screens are made of, the smallest first: a phone begins to draw with it. */
const SCREENS = [
  SITES,
  PERMISSIONS_ROLES,
  PERMISSIONS,
  PAGE_ROUTES,
  PAGES,
  STYLE_SETTINGS,
  NAV_LINKS,
  FILTERS,
  MEETINGS_ROLES,
  TERMS,
  WIDGET_CONFIGS,
] as const;

/** Fields such as `logoImageId`, `imageIds` and `faviconImageId`. The sound of calls is kept among the images. */
const IMAGE_FIELD = /(image_?ids?|ringtoneId)$/i;

function* imagesIn(value: unknown, name = ""): Generator<string> {
  if (typeof value === "string") {
    if (IMAGE_FIELD.test(name)) yield value;
  } else if (Array.isArray(value)) for (const element of value) yield* imagesIn(element, name);
  else if (isFields(value)) for (const [inner, field] of Object.entries(value)) yield* imagesIn(field, inner);
}

/** The images of a community's pages, menus and styles. */
const shownImages = new SharedAnswer((communityId: string) => {
  const documents = [SITES, STYLE_SETTINGS, NAV_LINKS, WIDGET_CONFIGS].flatMap((name) =>
    getCollection(name).find({ communityId }).documents(),
  );
  const community = getCollection(COMMUNITIES).find(communityId).documents();
  return [...new Set(imagesIn([...community, ...documents]))].toSorted();
});

/**
 * What the browser needs before it can draw any page of an event, and keeps as long as it shows the event. All
 * readers share these answers, so that their messages are made once.
 */
publication(
  "extraInitialData",
  ({ viewer, select }) => {
    const { communityId, accountId, userId, personId } = viewer;
    if (!communityId) throw new MethodError(SCOPE_NOT_FOUND_ERROR, "There is no event at this address");
    const own = [
      userId && select(USERS, { _id: userId }),
      personId && select(PEOPLE, { _id: personId }),
      personId && select(PEOPLE_PROFILES, { personId }),
    ];
    const event = [select(COMMUNITIES, { _id: communityId }), select(ACCOUNTS, { _id: accountId })];
    if (isAdmin && !viewer.isAdministrator) return [...event, ...own];
    return [
      ...event,
      ...own,
      ...SCREENS.map((name) => select(name, {})),
      select(IMAGES, { _id: { $in: shownImages.of(communityId) } }),
    ];
  },
  { isForSigningIn: true },
);
