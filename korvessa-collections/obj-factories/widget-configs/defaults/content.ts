import { randomId } from "korvessa-platform/random";
import { same } from "korvessa-collections/obj-factories/helpers/entity";
import { buildNested, type Scope } from "korvessa-collections/obj-factories/helpers/scopeable";
import WidgetConfig from "korvessa-collections/obj-factories/widget-configs/defaults/widget-config";
import { defineFactory } from "korvessa-utilities/common/factories";
import WIDGETS, { type WidgetType } from "korvessa-utilities/constants/widgets";
import translate from "korvessa-utilities/i18n";
import type { Factory } from "korvessa-vendor/factory";

const widget = (widgetType: WidgetType): Factory =>
  defineFactory(WidgetConfig).attr("widgetType", widgetType);

const defaultText = (widgetType: WidgetType): string => translate(`widgets.${widgetType}.defaultText`);

/** Menus show the links of a site. */
const menu = (widgetType: WidgetType): Factory => widget(widgetType).attr("siteId", ["siteId"], same);

export const Button = widget(WIDGETS.BUTTON).attr("label", defaultText(WIDGETS.BUTTON));
export const Text = widget(WIDGETS.TEXT).attr("value", defaultText(WIDGETS.TEXT));
export const TextHeading = widget(WIDGETS.TEXT_HEADING).attr("value", defaultText(WIDGETS.TEXT_HEADING));
export const Hero = widget(WIDGETS.HERO)
  .attr("headline", defaultText(WIDGETS.HERO))
  .attr("ctaText", translate(`widgets.${WIDGETS.HERO}.defaultButtonText`));
export const MeetingsList = widget(WIDGETS.MEETINGS_LIST).attr("showSwitch", true);

export const ButtonBarNav = menu(WIDGETS.BUTTON_BAR_NAV);
export const ButtonsNavigation = menu(WIDGETS.BUTTONS_NAVIGATION);
export const MobileHeader = menu(WIDGETS.MOBILE_HEADER);
export const Navigation = menu(WIDGETS.NAVIGATION);

/** The links of its account menu belong to an id that no widget has. */
export const DesktopHeader = menu(WIDGETS.DESKTOP_HEADER)
  .attr("accountWidgetConfigId", () => randomId())
  .attr("accountGroupNavLinkId", null);

/** Its picture is built by the factory that is given as `image`. */
export const Image = widget(WIDGETS.IMAGE).attr(
  "image",
  ["image", "scope"],
  (image: Factory | undefined, scope: Scope) => image && buildNested(image, scope),
);

/** As many pictures as the option `photoCount` says, built by the factory that is given as `images`. */
export const Photo = widget(WIDGETS.PHOTO)
  .attr("photoType", WIDGETS.PHOTO_FLAT)
  .option("photoCount", 1)
  .attr(
    "images",
    ["images", "photoCount", "scope"],
    (image: Factory | undefined, count: number, scope: Scope) =>
      image && Array.from({ length: count }, () => buildNested(image, scope)),
  );
