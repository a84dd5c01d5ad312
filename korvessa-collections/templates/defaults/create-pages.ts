/*
 * Sets up the pages of a community: first its site, then the missing pages, then the menus, and a
 * website if that is enabled. Steps look for what is present before they add to it, so a run that
 * was broken off can be repeated. The work is split into many small atomic parts, with a pause
 * after each page.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { othersTurn } from "korvessa-platform/turns";
import type Community from "korvessa-collections/models/communities/community";
import { createDefaultNavLinksDesktopHeader } from "korvessa-collections/collections/widget-configs/util";
import type Site from "korvessa-collections/models/site";
import { EventApp, giveLayout, Website } from "korvessa-collections/templates/defaults/layouts";
import { fillMenu } from "korvessa-collections/templates/defaults/menus";
import { getPresetPagesList, SYSTEM_PAGE_TEMPLATES } from "korvessa-collections/templates/defaults/pages";
import { HOME_BUTTONS } from "korvessa-collections/templates/defaults/pages/home";
import { storePage } from "korvessa-collections/templates/defaults/store-page";
import { isDesktopHeaderEnabled, isTalkNowFlagEnabled } from "korvessa-utilities/common/enable-talk-now";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { SITES } from "korvessa-utilities/constants/sites";
import WIDGETS from "korvessa-utilities/constants/widgets";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";

function findOrCreateSite({ _id: communityId, theme }: Community): Site | undefined {
  const sites = getCollection(COLLECTIONS_NAMES.SITES);
  // Look-up and insert belong in one atomic step, or two runs at once could each insert a site.
  return atomic(() => {
    const present = sites.findDefault(communityId);
    return present ?? sites.findOne(sites.insert(EventApp.build({}, { scope: { communityId, theme } })));
  });
}

/** Brings a community's website all pages that its app has, those of special layouts too. */
function openWebsite({ _id: communityId, theme }: Community, app: Site): Site | undefined {
  const sites = getCollection(COLLECTIONS_NAMES.SITES);
  const configs = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS);
  const routes = getCollection(COLLECTIONS_NAMES.PAGE_ROUTES);
  const scope = { communityId, theme };
  return atomic(() => {
    const site =
      sites.findOne({ communityId, type: SITES.WEBSITE.type }) ??
      sites.findOne(sites.insert(Website.build({}, { scope })));
    if (!site) return undefined;
    // On a list, $eq asks that the app is in it and $ne that the website is not, so a second run
    // adds no site twice.
    for (const { _id } of routes.find({ communityId, siteIds: { $eq: app._id, $ne: site._id } }).fetch())
      routes.update({ _id, communityId }, { $push: { siteIds: site._id } }, { communityId });
    // A page that already has a layout on the website keeps it; others get one of the type used in
    // the app.
    for (const { pageId, layoutId } of app.pageLayouts ?? [])
      if (!site.pageLayouts?.some((layout) => layout.pageId === pageId))
        giveLayout(site, pageId, configs.findOne(layoutId)?.getChildren()[0]?.widgetType, scope);
    return site;
  });
}

const MENUS: readonly string[] = [WIDGETS.DESKTOP_HEADER, WIDGETS.MOBILE_HEADER, WIDGETS.NAVIGATION];

/** The menus of the site, and the buttons of the home page. */
function fillMenus(community: Community, { _id: siteId }: Site): void {
  const { _id: communityId } = community;
  // Menus must belong to the site, but the home buttons are matched by name in the whole
  // community, so the call for the website meets them again.
  const menus = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).find({
    communityId,
    $or: [{ widgetType: { $in: MENUS }, siteId }, { widgetName: HOME_BUTTONS }],
  });
  for (const menu of menus.fetch()) {
    const { _id: widgetConfigId, widgetType, widgetName } = menu;
    // One atomic step for each menu, so a failure keeps the menus that were filled before.
    atomic(() => {
      fillMenu(community, {
        siteId,
        widgetConfigId,
        hasAccount: widgetType === WIDGETS.MOBILE_HEADER,
        perRow: widgetName === HOME_BUTTONS ? 2 : 1,
      });
      const accountWidgetConfigId = textOf(menu, "accountWidgetConfigId");
      // Leaves just the callback; the loop goes on with the next menu.
      if (!accountWidgetConfigId) return;
      // Another process may have filled it since the menus were read.
      const links = { communityId, widgetConfigId: accountWidgetConfigId };
      if (getCollection(COLLECTIONS_NAMES.NAV_LINKS).findOne(links)) return;
      createDefaultNavLinksDesktopHeader(widgetConfigId, { communityId, widgetType, accountWidgetConfigId });
    });
  }
}

type Options = Readonly<{
  /** Copied pages were chosen, so only what the system needs is added to them. */
  hasClonedContent?: boolean;
  /**
   * Checked before each page. An abort rejects the promise and keeps the pages stored so far; once
   * the last page is done, it no longer stops anything.
   */
  signal?: AbortSignal;
}>;

/** Builds the pages that a community lacks, one at a time, with its site, its layouts and menus. */
export async function createPages(
  community: Community,
  { hasClonedContent = false, signal }: Options = {},
): Promise<void> {
  const { _id: communityId } = community;
  const site = findOrCreateSite(community);
  if (!site) throw new Error(`Community "${communityId}" has no site for its pages`);
  const sites = getCollection(COLLECTIONS_NAMES.SITES);
  const pages = getCollection(COLLECTIONS_NAMES.PAGES);
  // The type is kept as a small selector, which serves below to find out whether the community has
  // the page.
  const templates = [
    ...(hasClonedContent ? [] : Object.entries(getPresetPagesList())).map(
      ([presetPageType, template]) => [{ presetPageType }, template] as const,
    ),
    ...Object.entries(SYSTEM_PAGE_TEMPLATES).map(
      ([systemPageType, template]) => [{ systemPageType }, template] as const,
    ),
  ];
  for (const [type, template] of templates) {
    signal?.throwIfAborted();
    atomic(() => {
      // A page of the same type is left as it is, even if it has been changed since.
      if (!pages.findOne({ ...type, communityId })) storePage(template, community, site);
    });
    // Waits outside the atomic step, so that other work gets its turn between two pages.
    await othersTurn();
  }
  // Copied pages keep their menus on the app's site; the website's menus are filled in either
  // case.
  if (!hasClonedContent) fillMenus(community, site);
  // Read again, because the site from the start does not show layouts stored since, and
  // openWebsite goes through them.
  const website = community.websiteEnabled
    ? openWebsite(community, sites.findOne(site._id) ?? site)
    : undefined;
  if (website) fillMenus(community, website);
  if (!community.isCreatingTemplate) return;
  // The flag falls last and together with the new job, so a run that fails earlier leaves it set.
  atomic(() => {
    getCollection(COLLECTIONS_NAMES.COMMUNITIES).update(communityId, { $set: { isCreatingTemplate: false } });
    // It would put the copied page of organizations back into its first form.
    const isPrepared = hasClonedContent && isDesktopHeaderEnabled(communityId);
    if (isTalkNowFlagEnabled(communityId) && !isPrepared)
      createJob({ type: JOB_TYPES.ENABLE_TALK_NOW, params: { communityId } });
  });
}
