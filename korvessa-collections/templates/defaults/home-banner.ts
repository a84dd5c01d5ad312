import type Community from "korvessa-collections/models/communities/community";
import { Image } from "korvessa-collections/obj-factories/images/samples/images";
import { Hero } from "korvessa-collections/obj-factories/widget-configs/defaults";
import { inStyle } from "korvessa-collections/templates/defaults/pages/content";
import { HOME_BUTTONS } from "korvessa-collections/templates/defaults/pages/home";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { describeEventDays } from "korvessa-utilities/common/date-time/event-days";
import { withAttributes } from "korvessa-utilities/common/factories";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import WIDGETS, { HERO_CTA_TYPES, HERO_LAYOUTS } from "korvessa-utilities/constants/widgets";
import { difference, omit, partition } from "korvessa-vendor/lodash";

type Banner = Readonly<{
  styles: Parameters<typeof inStyle>[1];
  picture?: Readonly<{ url: string; filename: string; mimetype: string }> | undefined;
  /** The background's colour shows through, so that the words can be read on any picture. */
  isFaded?: boolean;
}>;

function whenAndWhere(event: Community, isUSDateFormat = event.isUSDateFormat): string {
  const { startsAt, endsAt, timeZone, location } = event;
  return [describeEventDays({ startsAt, endsAt, timeZone, isUSDateFormat }), location]
    .filter(Boolean)
    .join(", ");
}

/** What stands on the home page around its buttons. */
function findHomeGroup(communityId: string) {
  const widgets = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS);
  const buttons = widgets.findOne({ communityId, widgetName: HOME_BUTTONS });
  return buttons && widgets.findOne({ communityId, childrenIds: buttons._id });
}

export function findBanner(communityId: string) {
  const _id = { $in: findHomeGroup(communityId)?.childrenIds ?? [] };
  return getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).findOne({
    _id,
    communityId,
    widgetType: WIDGETS.HERO,
  });
}

export const hasHomePage = (communityId: string): boolean => findHomeGroup(communityId) !== undefined;

/**
 * Opens the home page with what the event is, when and where, in the place of an earlier banner, whose picture stays
 * when no other is given. Answers false while the event has no home page.
 */
export function openWithBanner(event: Community, { styles, picture, isFaded = false }: Banner): boolean {
  const { _id: communityId, theme, name, description } = event;
  const widgets = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS);
  const group = findHomeGroup(communityId);
  if (!group) return false;
  const banner = withAttributes(inStyle(Hero, styles), {
    layout: HERO_LAYOUTS.FIT,
    headline: name,
    firstSubheading: whenAndWhere(event),
    secondSubheading: description,
    ctaType: HERO_CTA_TYPES.NONE,
    backgroundImageTransparent: isFaded,
  });
  const hero = (picture ? banner.option("backgroundImage", withAttributes(Image, picture)) : banner).build(
    {},
    { scope: { communityId, theme } },
  );
  atomic(() => {
    const isBanner = { communityId, widgetType: WIDGETS.HERO };
    const present = widgets.find({ _id: { $in: group.childrenIds ?? [] }, ...isBanner }).fetch();
    const presentIds = present.map(({ _id }) => _id);
    const backgroundImageId = picture ? undefined : textOf(present[0], "backgroundImageId");
    const opening = backgroundImageId ? { ...omit(hero, "backgroundImage"), backgroundImageId } : hero;
    const childrenIds = [
      widgets.insert({ ...opening, communityId }),
      ...difference(group.childrenIds, presentIds),
    ];
    widgets.update({ _id: group._id, communityId }, { $set: { childrenIds } });
    // A banner takes its picture with it.
    if (backgroundImageId)
      widgets.update({ _id: presentIds[0], communityId }, { $unset: { backgroundImageId: "" } });
    for (const _id of presentIds) widgets.remove({ _id, communityId });
  });
  return true;
}

/** What a banner says of an event. */
const wordsOf = (event: Community) => ({
  headline: event.name ?? "",
  firstSubheading: whenAndWhere(event),
  secondSubheading: event.description ?? "",
});

type Renamed = Readonly<{
  hasChanged: boolean;
  /** What somebody has written in the place of words that are others now. */
  own: readonly string[];
}>;

/**
 * The banner of the home page says what the event is now, where it says what the event was before, or what the one is from
 * which its pages come. Words that somebody has written stay.
 */
export function renameBanner(event: Community, former: Community): Renamed {
  const { _id: communityId } = event;
  const widgets = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS);
  const banner = findBanner(communityId);
  if (!banner) return { hasChanged: false, own: [] };
  const now = wordsOf(event);
  const before = wordsOf(former);
  // The event may have written its dates otherwise when it got the banner.
  const dates = [true, false].map((isMonthFirst) => whenAndWhere(former, isMonthFirst));
  const others = (["headline", "firstSubheading", "secondSubheading"] as const)
    .map((name) => ({ name, shown: textOf(banner, name) ?? "" }))
    .filter(({ name, shown }) => shown !== now[name]);
  const [stale, own] = partition(others, ({ name, shown }) => [before[name], ...dates].includes(shown));
  const $set = Object.fromEntries(stale.map(({ name }) => [name, now[name]]));
  if (stale.length > 0) widgets.update({ _id: banner._id, communityId }, { $set });
  return {
    hasChanged: stale.length > 0,
    own: own.flatMap(({ name, shown }) => (shown && before[name] !== now[name] ? shown : [])),
  };
}
