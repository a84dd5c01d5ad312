import { picture, withAttributes } from "imports/startup/server/example-event/widgets";
import { HERO_CTA_TYPES, HERO_LAYOUTS } from "korvessa-utilities/constants/widgets";
import type Community from "korvessa-collections/models/communities/community";
import { Hero } from "korvessa-collections/obj-factories/widget-configs/defaults";
import { inStyle } from "korvessa-collections/templates/defaults/pages/content";
import { HOME_BUTTONS } from "korvessa-collections/templates/defaults/pages/home";
import { getCollection } from "korvessa-platform/collection/registry";
import { describeEventDays } from "korvessa-utilities/common/date-time/event-days";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The words stand in the sky of the picture. */
const STYLE = {
  widgetWidth: "100%",
  minHeight: "440px",
  paddingTop: "48px",
  paddingBottom: "190px",
  headingFontColor: "#fff",
  subheadingFontColor: "#fff",
};

/** Opens the home page with a picture of the place, and says what the event is, when and where. */
export function writeWelcome(event: Community): void {
  const { _id: communityId, theme, name, description, location } = event;
  const widgets = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS);
  const buttons = widgets.findOne({ communityId, widgetName: HOME_BUTTONS });
  const group = buttons && widgets.findOne({ communityId, childrenIds: buttons._id });
  if (!group) return;
  const banner = inStyle(Hero, STYLE).option("backgroundImage", picture("harbour.svg"));
  const hero = withAttributes(banner, {
    layout: HERO_LAYOUTS.FIT,
    headline: name,
    firstSubheading: `${describeEventDays(event)} · ${location}`,
    secondSubheading: description,
    ctaType: HERO_CTA_TYPES.NONE,
    backgroundImageTransparent: false,
  }).build({}, { scope: { communityId, theme } });
  const heroId = widgets.insert({ ...hero, communityId });
  widgets.update(
    { _id: group._id, communityId },
    { $set: { childrenIds: [heroId, ...(group.childrenIds ?? [])] } },
  );
}
