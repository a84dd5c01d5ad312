/*
 * Turns page templates into stored documents, and puts a system page back to its template's
 * widgets. Both ways build the template with a scope taken from the community and its site, and
 * write inside atomic, so that page and widgets change together. On loading, the module also hands
 * resetSystemPage to systemPageReset, through which other code reaches it.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { isFields } from "korvessa-platform/ejson";
import type Community from "korvessa-collections/models/communities/community";
import type Site from "korvessa-collections/models/site";
import { SYSTEM_PAGE_TEMPLATES } from "korvessa-collections/templates/defaults/pages";
import { giveLayout } from "korvessa-collections/templates/defaults/layouts";
import { systemPageReset } from "korvessa-utilities/common/enable-talk-now";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Factory } from "korvessa-vendor/factory";

const scopeOf = ({ _id: communityId, accountId, theme }: Community, site?: Site) => ({
  communityId,
  accountId,
  theme,
  siteId: site?._id,
});

/** The ids of a built widget and of all that it holds. */
function idsIn(widget: unknown): string[] {
  // A child that is no object, such as a bare id, adds nothing. {_id: "a", children: [{_id: "b"},
  // "c"]} gives ["a", "b"].
  if (!isFields(widget)) return [];
  const { _id, children } = widget;
  return [String(_id), ...(Array.isArray(children) ? children.flatMap(idsIn) : [])];
}

/** A widget that has been stored under the same id makes room for the new one, and leaves it its links. */
function makeRoomFor(content: unknown, communityId: string): void {
  const widgets = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS);
  // The ids are gathered into an array first, so the removals below don't disturb the search they
  // came from.
  const old = widgets.find({ communityId, _id: { $in: idsIn(content) } }).map(({ _id }) => _id);
  for (const _id of old) widgets.remove({ communityId, _id }, { inverseAssoc: "children" });
}

/** Stores a page with its widgets, its address and its layout. */
export function storePage(template: Factory, community: Community, site: Site): void {
  const scope = scopeOf(community, site);
  atomic(() => {
    // layoutType is split off because it belongs to the layout and not to the page; giveLayout
    // needs the page's id, so it has to wait for the insert.
    const { layoutType, ...page } = template.build({}, { scope });
    makeRoomFor(page["content"], community._id);
    const pageId = getCollection(COLLECTIONS_NAMES.PAGES).insert({ ...page, communityId: community._id });
    if (layoutType) giveLayout(site, pageId, layoutType, scope);
  });
}

/** Gives a system page the widgets again with which it began. */
export function resetSystemPage(pageId: string, communityId: string): void {
  const pages = getCollection(COLLECTIONS_NAMES.PAGES);
  const page = pages.findOne({ _id: pageId, communityId });
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  const template = page?.systemPageType && SYSTEM_PAGE_TEMPLATES[page.systemPageType];
  // Also reached when the page belongs to another community, since the search asks for both ids,
  // and when it is no system page.
  if (!community || !template)
    throw new Error(`Page "${pageId}" of community "${communityId}" has no form to go back to`);
  const site = getCollection(COLLECTIONS_NAMES.SITES).findDefault(communityId);
  atomic(() => {
    // Only the content is taken from the build, so the page keeps its name, route and layout.
    const { content } = template.build({}, { _id: pageId, scope: scopeOf(community, site) });
    pages.update(pageId, { $set: { content } }, { communityId });
    // page was read before the update, so contentId still names the widget that was replaced.
    if (page.contentId)
      getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).remove({ _id: page.contentId, communityId });
  });
}

systemPageReset.provide(resetSystemPage);
