/*
 * Turns the sites, pages, page routes, menus, links and filters of one event into documents of
 * another. Most functions here work alike: derive the copy's id, stop if it is stored, redirect
 * the references, store. Redirecting itself copies widgets and images on the way, so the document
 * is stored last and its presence means that what it holds has been dealt with. Links and filters
 * look for stored widgets, so they must come after layouts, pages and menus.
 */
import type { Document } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";
import {
  type Cloning,
  copyIdOf,
  findOriginal,
  isCloned,
  redirected,
  type Resolver,
  store,
} from "korvessa-collections/collections/communities/data-creators/event/content/cloning";
import {
  siteCopiesOf,
  pageCopyOf,
  sharedResolvers,
} from "korvessa-collections/collections/communities/data-creators/event/content/references";
import {
  cloneImage,
  cloneWidgetTree,
  menuCopyOf,
} from "korvessa-collections/collections/communities/data-creators/event/content/widgets";
import { _console } from "korvessa-utilities/common/console";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { WIDGET_NAVIGATION_KIND } from "korvessa-utilities/constants/widgets";
import { omit } from "korvessa-vendor/lodash";

const { FILTERS, NAV_LINKS, PAGES, PAGE_ROUTES, SITES, WIDGET_CONFIGS } = COLLECTIONS_NAMES;

/** An entry says something only when both of its ids have a copy. */
const complete = (entries: unknown, fields: readonly string[]): unknown[] =>
  Array.isArray(entries)
    ? entries.filter((entry) => isFields(entry) && fields.every((field) => entry[field]))
    : [];

/** Copies a face of the event with its layouts. */
export function cloneCommunitySite(site: Document, cloning: Cloning): void {
  const _id = copyIdOf(cloning, site._id);
  if (isCloned(SITES, _id)) return;
  const layout: Resolver = (id) => cloneWidgetTree(id, cloning);
  const resolvers = { ...sharedResolvers(cloning), mainLayoutId: layout, layoutId: layout };
  const copy = redirected(site, resolvers, cloning);
  // Redirecting drops an id without a copy but keeps the entry around it. An entry with a layoutId
  // whose page is not taken over comes out as only { layoutId }, and is removed here.
  const pageLayouts = complete(copy["pageLayouts"], ["pageId", "layoutId"]);
  store(SITES, { ...copy, ...(site["pageLayouts"] !== undefined && { pageLayouts }) }, _id, cloning);
}

/** What a page holds, each widget after those that it holds itself. */
export function widgetsOf(page: Document, cloning: Cloning): readonly string[] {
  const seen = new Set<unknown>();
  const visit = (id: unknown): string[] => {
    if (typeof id !== "string" || seen.has(id)) return [];
    seen.add(id);
    const children = findOriginal(WIDGET_CONFIGS, id, cloning)?.["childrenIds"];
    // Holders come last, so that copying one finds its children stored and needs no descent into
    // them. If A holds B and C, and B holds D, the result is D, B, C, A. The set of seen ids ends
    // loops and keeps a shared widget from being listed twice.
    return [...(Array.isArray(children) ? children.flatMap(visit) : []), id];
  };
  return [page["contentId"], page["listWidgetId"]].flatMap(visit);
}

/** Copies a page with its widgets. */
export function clonePage(page: Document, cloning: Cloning): void {
  const _id = pageCopyOf(page._id, cloning);
  if (!_id || isCloned(PAGES, _id)) return;
  const widget: Resolver = (id) => cloneWidgetTree(id, cloning, _id);
  const resolvers = {
    ...sharedResolvers(cloning),
    contentId: widget,
    listWidgetId: widget,
    // Sections of the main layout belong to the site, so they get no pageId. Usually the layout
    // has been copied by now and this just answers the id.
    mainLayoutSectionId: (id: string) => cloneWidgetTree(id, cloning),
    customLayoutSectionId: widget,
  };
  const copy = redirected(page, resolvers, cloning);
  const sections = ["mainLayoutSectionId", "customLayoutSectionId"];
  const customLayoutSections = complete(copy["customLayoutSections"], sections);
  // Where there are several sites, a page that names none belongs to all.
  const [site, ...others] = siteCopiesOf(cloning);
  // Spread before the copy, so a siteId that was redirected wins. With one site a page without
  // siteId gets that site's copy; with two, others.length is 1 and nothing is added.
  const ofOnlySite = others.length === 0 && { siteId: site };
  store(
    PAGES,
    { ...ofOnlySite, ...copy, ...("customLayoutSections" in copy && { customLayoutSections }) },
    _id,
    cloning,
  );
}

export function clonePageRoute(pageRoute: Document, cloning: Cloning): void {
  const _id = copyIdOf(cloning, pageRoute._id);
  if (isCloned(PAGE_ROUTES, _id)) return;
  const copy = redirected(pageRoute, sharedResolvers(cloning), cloning);
  const { pageId, siteIds } = copy;
  // Redirecting has removed pageId when the page has no copy, and a route is of no use without its
  // page.
  if (!pageId) return;
  const isOnSites = Array.isArray(siteIds) && siteIds.length > 0;
  store(PAGE_ROUTES, { ...copy, ...(!isOnSites && { siteIds: siteCopiesOf(cloning) }) }, _id, cloning);
}

/** Menus that stand on no page and in no layout have links too. */
export function cloneMenu(widget: Document, cloning: Cloning): void {
  const pageId = textOf(widget, "pageId");
  // A menu that came along with a layout is already stored, and cloneWidgetTree then returns at
  // once.
  if (!pageId && WIDGET_NAVIGATION_KIND.includes(String(widget["widgetType"])))
    cloneWidgetTree(widget._id, cloning);
}

/** The copy of the menu in which a link stands. A link goes where its menu goes. */
function menuOf(link: Document, cloning: Cloning): string | undefined {
  const ownerId = textOf(link, "widgetConfigId");
  const copy = ownerId && menuCopyOf(ownerId, cloning);
  if (!copy) _console.warn(ownerId ? "Widget Not Cloned" : "No Widget", link["name"]);
  return copy;
}

export function cloneNavLink(link: Document, cloning: Cloning): void {
  const _id = copyIdOf(cloning, link._id);
  if (isCloned(NAV_LINKS, _id)) return;
  const widgetConfigId = menuOf(link, cloning);
  // Leaves before redirecting, which would otherwise copy images for a link that is never stored.
  if (!widgetConfigId) return;
  const image: Resolver = (id) => cloneImage(id, cloning);
  // The relative need not be stored yet, as its id is known beforehand. Its menu must have a copy,
  // though, or the relative would be skipped itself and the id would lead nowhere.
  const relative: Resolver = (id) => {
    const found = findOriginal(NAV_LINKS, id, cloning);
    return found && menuOf(found, cloning) && copyIdOf(cloning, id);
  };
  const resolvers = {
    ...sharedResolvers(cloning),
    parentId: relative,
    childrenIds: relative,
    backgroundImageId: image,
    imageId: image,
  };
  const copy = redirected(omit(link, "pageId"), resolvers, cloning);
  // No resolver covers widgetConfigId, so the copy still holds the original menu's id until it is
  // replaced here.
  store(NAV_LINKS, { ...copy, widgetConfigId }, _id, cloning);
}

/** A list stays filtered as its administrators have saved it. What chooses an audience or players stays behind. */
export function cloneFilter(filter: Document, cloning: Cloning): void {
  const _id = copyIdOf(cloning, filter._id);
  if (isCloned(FILTERS, _id)) return;
  const list: Resolver = (id) => {
    const copyId = copyIdOf(cloning, id);
    return isCloned(WIDGET_CONFIGS, copyId) ? copyId : undefined;
  };
  const resolvers = { ...sharedResolvers(cloning), widgetConfigIds: list };
  const copy = redirected(omit(filter, "campaignIds", "isGamePlayerSelector"), resolvers, cloning);
  const { widgetConfigIds } = copy;
  // With two lists of which one was copied, the filter is stored for that one. With none left it
  // would apply to nothing, so it is not stored.
  if (Array.isArray(widgetConfigIds) && widgetConfigIds.length > 0) store(FILTERS, copy, _id, cloning);
}
