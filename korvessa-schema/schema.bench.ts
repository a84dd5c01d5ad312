/*
 * Compares the time the schemas take to clean and check a document with the time of plain
 * functions written for the same two kinds of document. Small helpers check single values and
 * throw on a wrong one; profile and feature put them together into whole documents. For each entry
 * of benches, measure first makes sure that both ways give the same result, and then lets compare
 * time them in turn. The number that comes out is a ratio, not a duration.
 */
import { equals, type Fields, isFields, parse, stringify } from "korvessa-platform/ejson";
import profileSchema from "korvessa-schema/models/people/profile";
import { peopleSamples } from "korvessa-schema/models/samples/people";
import featureSchema from "korvessa-schema/models/widget-configs/feature";
import type { Schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import DEVICES from "korvessa-utilities/constants/devices";
import GENDERS from "korvessa-utilities/constants/genders";
import { ROUTE_TYPES } from "korvessa-utilities/constants/routes";
import { valuesOf } from "korvessa-utilities/constants/table";
import WIDGETS, { CTA_TYPES, FEATURE_LAYOUTS } from "korvessa-utilities/constants/widgets";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

/**
 * Keep this even: compare takes the element at ROUNDS / 2, and a fractional index would find
 * nothing and yield NaN.
 */
const ROUNDS = 40;
/**
 * Calls within one timing. With 40 rounds each side runs 40 × 500 = 20,000 times per comparison.
 */
const TURN = 500;

/*
 * What somebody would write who had only these two documents to clean and check. A field that is absent stays
 * undefined, which is not stored.
 */

function refuse(value: unknown): never {
  // Because this never returns, a call to it fits as the last branch of the conditional
  // expressions below without widening their types.
  throw new TypeError(`${String(value)} is wrong`);
}

/**
 * Limits apply to the trimmed text, so "  ab " counts as 2 characters. With min 0 a blank text
 * becomes undefined, which lets a caller's ?? supply a default; with min 1 the same blank text is
 * refused.
 */
function text(value: unknown, max = Infinity, min = 0): string | undefined {
  if (value === undefined) return undefined;
  if (typeof value !== "string") return refuse(value);
  const trimmed = value.trim();
  return trimmed.length > max || trimmed.length < min ? refuse(value) : trimmed || undefined;
}

/**
 * Only undefined counts as absent here; null is refused, as in the helpers that follow.
 */
const flag = (value: unknown): boolean | undefined =>
  value === undefined || typeof value === "boolean" ? value : refuse(value);

/**
 * An invalid Date is still an instance of Date, and only its NaN time gives it away.
 */
const date = (value: unknown): Date | undefined =>
  value === undefined || (value instanceof Date && !Number.isNaN(value.getTime())) ? value : refuse(value);

/**
 * An absent count becomes 0, so a caller that wants it to stay absent has to test for undefined
 * first. NaN is refused, since NaN >= 0 is false.
 */
const count = (value: unknown): number =>
  value === undefined ? 0 : typeof value === "number" && value >= 0 ? value : refuse(value);

/**
 * An absent id is refused, because undefined is not a string; optionalId is the variant that lets
 * it through.
 */
const id = (value: unknown): string =>
  typeof value === "string" && RegEx.Id.test(value) ? value : refuse(value);

const optionalId = (value: unknown): string | undefined => (value === undefined ? undefined : id(value));

/**
 * The arrow hands on the item alone. Passed directly, itemOf would also receive map's index and
 * array, which text would take for max and min.
 */
const list = <Item>(value: unknown, itemOf: (item: unknown) => Item): Item[] | undefined =>
  value === undefined ? undefined : Array.isArray(value) ? value.map((item) => itemOf(item)) : refuse(value);

/**
 * Compares strictly and without trimming, so a text with a blank around it does not match.
 */
const oneOf = (value: unknown, allowed: readonly unknown[]): unknown =>
  value === undefined || allowed.includes(value) ? value : refuse(value);

/**
 * An absent object reads as an empty one, so its fields count as absent and receive their defaults
 * instead of failing on access.
 */
const inside = (value: unknown): Fields =>
  value === undefined ? {} : isFields(value) ? value : refuse(value);

/**
 * Both ends belong to the range: 5 and 30 pass, 4 and 31 are refused. No default is filled in.
 */
const minutes = (value: unknown): number | undefined =>
  value === undefined || (typeof value === "number" && value >= 5 && value <= 30) ? value : refuse(value);

const channel = (value: unknown): Fields => ({ disableAll: flag(inside(value)["disableAll"]) });

/**
 * Returns the full structure even for undefined: the four groups are there, and the flags in "all"
 * are true unless given.
 */
function communication(given: unknown): Fields {
  const settings = inside(given);
  const all = inside(settings["all"]);
  // One flag supplies both cancellation entries below, so they agree in the result: a given false
  // makes both false, an absent one makes both true.
  const isCancellationWanted = flag(all["meeting-cancelled"]) ?? true;
  return {
    email: channel(settings["email"]),
    push: channel(settings["push"]),
    bulletin: channel(settings["bulletin"]),
    all: {
      "message-private": flag(all["message-private"]) ?? true,
      "meeting-private": flag(all["meeting-private"]) ?? true,
      "meeting-private-membership-change": flag(all["meeting-private-membership-change"]) ?? true,
      "meeting-reminder": flag(all["meeting-reminder"]) ?? true,
      "meeting-reminder-time": minutes(all["meeting-reminder-time"]),
      "meeting-cancelled": isCancellationWanted,
      "meeting-private-canceled": isCancellationWanted,
      "gamification-achievement": flag(all["gamification-achievement"]) ?? true,
      lead: flag(all["lead"]) ?? true,
      "virtual-tradeshow-reminder": flag(all["virtual-tradeshow-reminder"]) ?? true,
      "virtual-tradeshow-reminder-time": minutes(all["virtual-tradeshow-reminder-time"]),
      "talk-now-missed-call": flag(all["talk-now-missed-call"]) ?? true,
    },
  };
}

function membership(given: unknown): Fields {
  const membership = inside(given);
  // Not copied into the result; it decides isVisible. A given true yields isVisible false, unless
  // cannotBeHidden is true, which yields true. A given false yields true. When absent, the given
  // isVisible is kept.
  const isHidden = flag(membership["_isHidden"]);
  const cannotBeHidden = flag(membership["cannotBeHidden"]);
  return {
    isAdmin: flag(membership["isAdmin"]),
    isKorvessaAdmin: flag(membership["isKorvessaAdmin"]),
    isEventStaff: flag(membership["isEventStaff"]),
    isTalkNowStaff: flag(membership["isTalkNowStaff"]),
    cannotBeHidden,
    isVisible: isHidden === undefined ? flag(membership["isVisible"]) : cannotBeHidden === true || !isHidden,
    externalId: text(membership["externalId"], 50, 1),
    firstSignedInAt: date(membership["firstSignedInAt"]),
    lastSignedInAt: date(membership["lastSignedInAt"]),
    firstRegisteredAt: date(membership["firstRegisteredAt"]),
    communicationPreferences: communication(membership["communicationPreferences"]),
    firstAndroidLoginAt: date(membership["firstAndroidLoginAt"]),
    firstIOSLoginAt: date(membership["firstIOSLoginAt"]),
    disabledCommunications: communication(membership["disabledCommunications"]),
    firstVisibleAt: date(membership["firstVisibleAt"]),
    checkedInEventAt: date(membership["checkedInEventAt"]),
    checkedInEventByPersonId: optionalId(membership["checkedInEventByPersonId"]),
  };
}

/**
 * Fields are picked by name, so one that is not listed is dropped without an error. Only personId
 * and communityId must be present at the top level.
 */
function profile(given: Fields): Fields {
  // Cleaned ahead of the result because the pattern has to see the trimmed text; a blank address
  // becomes undefined and skips the pattern.
  const url = text(given["externalProfileUrl"]);
  // Each entry needs a valid _id, so even an empty entry is refused, while an absent list stays
  // absent.
  const entries = list(given["_searchCache"], (entry) => {
    const { ref, value, tags, _id } = inside(entry);
    return { ref: text(ref, 30, 1), value: text(value), tags: list(tags, (tag) => text(tag)), _id: id(_id) };
  });
  return {
    personId: id(given["personId"]),
    communityId: id(given["communityId"]),
    membership: membership(given["membership"]),
    importedImageUrl: text(given["importedImageUrl"]),
    playerIds: list(given["playerIds"], (player) => text(player)),
    externalProfileUrl: url === undefined || RegEx.Url.test(url) ? url : refuse(url),
    unreadNotificationsCount: count(given["unreadNotificationsCount"]),
    requestedPrivateMeetingCount: count(given["requestedPrivateMeetingCount"]),
    staffOrganizationId: optionalId(given["staffOrganizationId"]),
    talkNowCallCount: given["talkNowCallCount"] === undefined ? undefined : count(given["talkNowCallCount"]),
    isInBooth: flag(given["isInBooth"]),
    ceuCredits: given["ceuCredits"] === undefined ? undefined : count(given["ceuCredits"]),
    points: count(given["points"]),
    signUpAccessCode: text(given["signUpAccessCode"]),
    credentials: text(given["credentials"], 75),
    gender: oneOf(given["gender"], valuesOf(GENDERS)),
    firstName: text(given["firstName"], 100),
    normalizedFirstName: text(given["normalizedFirstName"], 100),
    lastName: text(given["lastName"], 100),
    normalizedLastName: text(given["normalizedLastName"], 100),
    picture: given["picture"] === undefined ? undefined : { url: text(inside(given["picture"])["url"]) },
    labelsIds: list(given["labelsIds"], id),
    rolesIds: list(given["rolesIds"], id),
    meetingsIds: list(given["meetingsIds"], id),
    isSample: flag(given["isSample"]),
    _searchCache: entries,
    createdAt: date(given["createdAt"]),
    updatedAt: date(given["updatedAt"]),
    removedAt: date(given["removedAt"]),
    needsToBeCounted: flag(given["needsToBeCounted"]),
  };
}

/**
 * An absent route stays absent, whereas an empty object becomes a route of the default type.
 */
function route(given: unknown): Fields | undefined {
  if (given === undefined) return undefined;
  const { type = ROUTE_TYPES.ROUTE, pageRouteId, customUrl, entityId } = inside(given);
  // Decides which target survives. For a custom address a given pageRouteId becomes null; for
  // other types a given customUrl does. The sample { pageRouteId: ID } has no type, so it becomes
  // ROUTE and keeps its pageRouteId.
  const isCustom = type === ROUTE_TYPES.CUSTOM_URL;
  return {
    type: oneOf(type, valuesOf(ROUTE_TYPES)),
    pageRouteId: pageRouteId && isCustom ? null : optionalId(pageRouteId),
    customUrl: customUrl && !isCustom ? null : text(customUrl),
    entityId: optionalId(entityId),
  };
}

/**
 * Defaults follow the cleaning, so a heading of blanks turns into undefined and then into "Heading
 * goes here". For widgetType the same step leads to refuse, which makes it required.
 */
function feature(given: Fields): Fields {
  return {
    widgetType: text(given["widgetType"], 100) ?? refuse(given["widgetType"]),
    isBlueprint: flag(given["isBlueprint"]),
    fromBlueprint: text(given["fromBlueprint"], 100),
    tagName: text(given["tagName"], 100),
    widgetName: text(given["widgetName"], 100),
    hasCustomWidgetName: flag(given["hasCustomWidgetName"]),
    inClipboard: flag(given["inClipboard"]),
    onlyForDevice: oneOf(given["onlyForDevice"], valuesOf(DEVICES)),
    rootDependenciesIds: list(given["rootDependenciesIds"], id),
    styleSettingId: optionalId(given["styleSettingId"]),
    parentId: optionalId(given["parentId"]),
    pageId: optionalId(given["pageId"]),
    isSample: flag(given["isSample"]),
    createdAt: date(given["createdAt"]),
    updatedAt: date(given["updatedAt"]),
    communityId: id(given["communityId"]),
    layout: text(given["layout"]) ?? FEATURE_LAYOUTS.LEFT,
    ctaWrapGraphic: flag(given["ctaWrapGraphic"]),
    heading: text(given["heading"]) ?? "Heading goes here",
    text: text(given["text"]),
    ctaType: text(given["ctaType"]) ?? CTA_TYPES.BUTTON,
    ctaText: text(given["ctaText"]) ?? "Call to action",
    ctaRoute: route(given["ctaRoute"]),
    ctaTargetBlank: flag(given["ctaTargetBlank"]),
    ctaNativeTargetExternal: flag(given["ctaNativeTargetExternal"]),
    imageId: optionalId(given["imageId"]),
  };
}

/**
 * One text serves all id fields of the sample, since id looks at the form only and not at whether
 * a document exists.
 */
const ID = "aaaaaaaaaaaaaaaaa";

/**
 * The heading ends in a blank, so trimming has work to do, and ctaType and the route's type are
 * left out, so defaults have to be filled in.
 */
const featureDocument = {
  widgetType: WIDGETS.FEATURE,
  widgetName: "Why you should come",
  styleSettingId: ID,
  parentId: ID,
  pageId: ID,
  communityId: ID,
  createdAt: new Date(),
  updatedAt: new Date(),
  layout: FEATURE_LAYOUTS.RIGHT,
  heading: "<h2>Why you should come</h2> ",
  text: "<p>Because all the others do.</p>",
  ctaText: "Sign up",
  ctaRoute: { pageRouteId: ID },
  imageId: ID,
};

/** How many times as long the one takes as the other: the middle of many short turns, one after the other. */
function compare(one: () => void, other: () => void): number {
  // Times a whole turn of calls, as a single call may be too short for the clock to resolve.
  const time = (work: () => void): number => {
    const begin = performance.now();
    for (let turn = 0; turn < TURN; turn++) work();
    return performance.now() - begin;
  };
  // The two are timed right after each other in each round, so a slow spell of the machine tends
  // to burden both sides of a ratio.
  const ratios = Array.from({ length: ROUNDS }, () => time(one) / time(other));
  // The comparator is needed because the default order is that of texts, with 10 before 9. Of 40
  // sorted ratios this takes index 20, and a few extreme rounds hardly move it.
  return ratios.toSorted((a, b) => a - b)[ROUNDS / 2] ?? Number.NaN;
}

/**
 * The same document object serves every call, so neither way may change it; otherwise later turns
 * would do different work from the first.
 */
function measure(described: Schema<object>, document: Fields, byHand: (given: Fields) => Fields): number {
  const bySchema = (): Fields => {
    const cleaned = described.clean(document, { write: "insert" });
    described.validate(cleaned, { write: "insert" });
    return cleaned;
  };
  // The way through text and back drops fields that are undefined, which profile and feature leave
  // in their results, so only what would be stored is compared.
  const [expected, result] = [bySchema(), byHand(document)].map((cleaned) => parse(stringify(cleaned)));
  // Thrown before any timing: a ratio between two ways that disagree would say nothing.
  if (!equals(expected, result)) throw new Error(`Not the same: ${stringify([expected, result])}`);
  return compare(bySchema, () => byHand(document));
}

/**
 * If the sample is absent, spreading undefined gives an empty object without an error, and the gap
 * shows only on measuring, when profile refuses the absent personId.
 */
const profileDocument: Fields = { ...peopleSamples[COLLECTIONS_NAMES.PEOPLE_PROFILES]?.document };

/**
 * The goal is in the unit that measure returns: 30 ms by schema against 2 ms by hand gives 15.
 */
export const benches = [
  {
    name: "cleaning and checking a person's profile ÷ by hand",
    goal: 15,
    atMost: true,
    measure: () => measure(profileSchema, profileDocument, profile),
  },
  {
    name: "cleaning and checking a widget's configuration ÷ by hand",
    goal: 15,
    atMost: true,
    measure: () => measure(featureSchema, featureDocument, feature),
  },
];
