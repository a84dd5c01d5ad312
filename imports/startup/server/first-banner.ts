import { getCollection } from "korvessa-platform/collection/registry";
import variables from "korvessa-styles/styles/variables";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import WIDGETS, { WIDGET_COLUMNS_KIND } from "korvessa-utilities/constants/widgets";
import { encode } from "korvessa-vendor/html-entities";

const { mobile, tablet } = variables.mediaSizes;

/**
 * The banner with which a page begins, if it does, as its widget will draw it: until then the browser shows it by the
 * widget's own sheet. `classesOf` tells the classes of a widget's parts.
 */
export function drawFirstBanner(
  widgetConfigIds: readonly string[],
  classesOf: (widgetConfigId: string) => Readonly<Record<string, string>> | undefined,
  isMobile: boolean,
): string {
  const configs = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS);
  const widgets = widgetConfigIds.map((id) => configs.findOne(id));
  const frames: readonly unknown[] = [WIDGETS.GROUP, ...WIDGET_COLUMNS_KIND];
  const banner = widgets.find((widget) => widget && !frames.includes(widget.widgetType));
  const classes = banner?.widgetType === WIDGETS.HERO ? classesOf(banner._id) : undefined;
  const headline = textOf(banner, "headline");
  if (!classes || !headline || memberOf(banner, "onlyForDevice")) return "";
  const part = (tag: string, name: string, content: string, more = ""): string =>
    `<${tag} class="${encode(`${more} ${classes[name] ?? ""}`.trim())}">${content}</${tag}>`;
  const lines = ["firstSubheading", "secondSubheading"]
    .map((field) => textOf(banner, field))
    .map((text) => (text ? part("h3", "headline", encode(text)) : ""));
  const imageId = textOf(banner, "backgroundImageId");
  const url = textOf(imageId ? getCollection(COLLECTIONS_NAMES.IMAGES).findOne(imageId) : undefined, "url");
  const transparent = memberOf(banner, "backgroundImageTransparent") === true ? "transparent " : "";
  const picture = url
    ? `<img alt="" class="${encode(transparent + (classes["background"] ?? ""))}" src="${encode(url)}">`
    : "";
  const texts = part("div", "container", part("h1", "title", encode(headline)) + lines.join(""));
  const narrow = isMobile ? ` max-width="${mobile} ${tablet}"` : "";
  return `<div class="group-layout"${narrow}>${part("section", "section", picture + texts, textOf(banner, "layout"))}</div>`;
}
