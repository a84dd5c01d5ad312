import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { randomId } from "korvessa-platform/random";
import {
  type Cloning,
  copyIdOf,
  findOriginal,
  isCloned,
  redirected,
  type Resolvers,
  store,
} from "korvessa-collections/collections/communities/data-creators/event/content/cloning";
import { sharedResolvers } from "korvessa-collections/collections/communities/data-creators/event/content/references";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { omit } from "korvessa-vendor/lodash";

const { IMAGES, LINKS, NAV_LINKS, STYLE_SETTINGS, WIDGET_CONFIGS } = COLLECTIONS_NAMES;

/** Each owner has images of their own: they go with them. Who had added the original is nobody's business here. */
export function cloneImage(id: string, cloning: Cloning, widgetConfigId?: string): string | undefined {
  const image = findOriginal(IMAGES, id, cloning);
  if (!image) {
    _console.error(`Image ${id} not found.`);
    return undefined;
  }
  const copy = { ...omit(image, "userId", "widgetConfigId"), ...(widgetConfigId && { widgetConfigId }) };
  return store(IMAGES, copy, randomId(), cloning);
}

export function cloneLink(id: string, cloning: Cloning): string | undefined {
  const link = findOriginal(LINKS, id, cloning);
  if (link) return store(LINKS, link, randomId(), cloning);
  _console.error(`Link ${id} not found.`);
  return undefined;
}

/** Widgets that share a style share its copy. */
export function cloneStyleSetting(id: string, cloning: Cloning): string | undefined {
  const _id = copyIdOf(cloning, id);
  if (isCloned(STYLE_SETTINGS, _id)) return _id;
  const style = findOriginal(STYLE_SETTINGS, id, cloning);
  if (!style) {
    _console.error(`styleSetting ${id} does not exist.`);
    return undefined;
  }
  const backgroundImageId = (imageId: string) => cloneImage(imageId, cloning);
  return store(STYLE_SETTINGS, redirected(style, { backgroundImageId }, cloning), _id, cloning);
}

function findWidget(id: string, cloning: Cloning): Document | undefined {
  const widget = findOriginal(WIDGET_CONFIGS, id, cloning);
  if (!widget) _console.error(`Widget ${id} does not exist.`);
  else if (!widget["widgetType"]) _console.error("widgetType should not be null", widget);
  else return widget;
  return undefined;
}

/**
 * Copies a widget with all that it holds, and answers the copy's id. One that is reached twice is copied once. What
 * belongs to a page is told the page's copy.
 */
export function cloneWidgetTree(
  rootId: string,
  cloning: Cloning,
  pageId?: string,
  above: ReadonlySet<string> = new Set(),
): string | undefined {
  const _id = copyIdOf(cloning, rootId);
  if (above.has(rootId) || isCloned(WIDGET_CONFIGS, _id)) return _id;
  const widget = findWidget(rootId, cloning);
  if (!widget) return undefined;
  const path = new Set([...above, rootId]);
  const resolvers = widgetResolvers(_id, cloning, (id) => cloneWidgetTree(id, cloning, pageId, path));
  const copy = redirected(omit(widget, "_id", "communityId", "pageId"), resolvers, cloning);
  return store(WIDGET_CONFIGS, { ...copy, ...(pageId && { pageId }) }, _id, cloning);
}

/** What a widget holds, where it stands, and what it shows. */
export function widgetResolvers(
  widgetConfigId: string,
  cloning: Cloning,
  held: (id: string) => string | undefined,
): Resolvers {
  const image = (id: string) => cloneImage(id, cloning, widgetConfigId);
  const existing = (name: typeof WIDGET_CONFIGS | typeof NAV_LINKS) => (id: string) =>
    findOriginal(name, id, cloning) ? copyIdOf(cloning, id) : undefined;
  return {
    ...sharedResolvers(cloning),
    parentId: existing(WIDGET_CONFIGS),
    childrenIds: held,
    headerId: held,
    sidebarId: held,
    footerId: held,
    stickyFooterId: held,
    rootDependenciesIds: existing(WIDGET_CONFIGS),
    styleSettingId: (id) => cloneStyleSetting(id, cloning),
    imageId: image,
    imageIds: image,
    backgroundImageId: image,
    heroImageId: image,
    venueImageId: image,
    linkIds: (id) => cloneLink(id, cloning),
    // No widget has this id: the links of the header's account menu belong to it.
    accountWidgetConfigId: (id) => copyIdOf(cloning, id),
    accountGroupNavLinkId: existing(NAV_LINKS),
  };
}

/** The copy to which links belong: a menu, or the account menu of a header. */
export function menuCopyOf(ownerId: string, cloning: Cloning): string | undefined {
  const { baseCommunityId: communityId } = cloning;
  const selector = { communityId, accountWidgetConfigId: ownerId };
  const [header] = getCollection(WIDGET_CONFIGS).table.find({ selector, limit: 1, fields: { _id: 1 } });
  const widgetId = copyIdOf(cloning, header?._id ?? ownerId);
  return isCloned(WIDGET_CONFIGS, widgetId) ? copyIdOf(cloning, ownerId) : undefined;
}
