import { randomId } from "korvessa-platform/random";
import { same } from "korvessa-collections/obj-factories/helpers/entity";
import { buildNested, type Scope } from "korvessa-collections/obj-factories/helpers/scopeable";
import {
  BackgroundImage,
  Image as SampleImage,
} from "korvessa-collections/obj-factories/images/samples/images";
import { ofType } from "korvessa-collections/obj-factories/widget-configs/defaults/widget-config";
import WIDGETS, { type WidgetType } from "korvessa-utilities/constants/widgets";
import translate from "korvessa-utilities/i18n";
import type { Factory } from "korvessa-vendor/factory";

const defaultText = (widgetType: WidgetType): string => translate(`widgets.${widgetType}.defaultText`);

/** Menus show the links of a site. */
const menu = (widgetType: WidgetType): Factory => ofType(widgetType).attr("siteId", ["siteId"], same);

/** Comes with a picture of its own, under this name, which the option of the same name makes. */
const pictured = (widgetType: WidgetType, name: string, Picture: Factory): Factory =>
  ofType(widgetType)
    .option(name, Picture)
    .attr(name, [name, "scope", "_id"], (picture: Factory, scope: Scope, widgetConfigId: string) =>
      buildNested(picture, scope, { widgetConfigId, isFromWidget: true }),
    );

export const Button = ofType(WIDGETS.BUTTON).attr("label", defaultText(WIDGETS.BUTTON));
export const Text = ofType(WIDGETS.TEXT).attr("value", defaultText(WIDGETS.TEXT));
export const TextHeading = ofType(WIDGETS.TEXT_HEADING).attr("value", defaultText(WIDGETS.TEXT_HEADING));
export const Contact = pictured(WIDGETS.CONTACT, "venueImage", SampleImage);
export const Feature = pictured(WIDGETS.FEATURE, "image", SampleImage);
export const Hero = pictured(WIDGETS.HERO, "backgroundImage", BackgroundImage)
  .attr("headline", defaultText(WIDGETS.HERO))
  .attr("ctaText", translate(`widgets.${WIDGETS.HERO}.defaultButtonText`));

/** The networks' own pages: everybody may show them. */
export const FacebookPage = ofType(WIDGETS.FACEBOOK_PAGE).attr(
  "facebookPageUrl",
  "https://www.facebook.com/facebook",
);
export const FacebookPost = ofType(WIDGETS.FACEBOOK_POST).attr(
  "facebookPostUrl",
  "https://www.facebook.com/20531316728/posts/10154009990506729/",
);
export const InstagramPost = ofType(WIDGETS.INSTAGRAM_POST).attr(
  "instagramPostUrl",
  "https://www.instagram.com/p/fA9uwTtkSN/",
);

export const MeetingsList = ofType(WIDGETS.MEETINGS_LIST).attr("showSwitch", true);

export const ButtonBarNav = menu(WIDGETS.BUTTON_BAR_NAV);
export const ButtonsNavigation = menu(WIDGETS.BUTTONS_NAVIGATION);
export const MobileHeader = menu(WIDGETS.MOBILE_HEADER);
export const Navigation = menu(WIDGETS.NAVIGATION);

/** The links of its account menu belong to an id that no widget has. */
export const DesktopHeader = menu(WIDGETS.DESKTOP_HEADER)
  .attr("accountWidgetConfigId", () => randomId())
  .attr("accountGroupNavLinkId", null);

/** Its picture is built by the factory that is given as `image`. */
export const Image = ofType(WIDGETS.IMAGE).attr(
  "image",
  ["image", "scope"],
  (image: Factory | undefined, scope: Scope) => image && buildNested(image, scope),
);

/** As many pictures as the option `photoCount` says, built by the factory that is given as `images`. */
export const Photo = ofType(WIDGETS.PHOTO)
  .attr("photoType", WIDGETS.PHOTO_FLAT)
  .option("photoCount", 1)
  .attr(
    "images",
    ["images", "photoCount", "scope"],
    (image: Factory | undefined, count: number, scope: Scope) =>
      image && Array.from({ length: count }, () => buildNested(image, scope)),
  );
