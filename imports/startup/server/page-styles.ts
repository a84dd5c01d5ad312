/*
 * Puts together the style sheets and the first sight for an address. The path leads to one of the
 * given pages, and the page to a layout and a tree of content. These two ids and the kind of
 * device are the key to a cache of results. When nothing is cached, the style data of the widgets
 * in both trees goes through the sheet builder, and the class names it returns serve to draw the
 * first sight. Whether visitors may see that sight is decided outside the cache.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { mayOpen } from "korvessa-collections/collections/pages/closed";
import { ResultCache } from "korvessa-collections/collections/helpers/result-cache";
import { drawFirstSight } from "imports/startup/server/first-sight";
import type { Document } from "korvessa-platform/documents/types";
import "korvessa-ui/composers/with-widget-data/compute-style-settings";
import { buildCssStylesForSSR } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import { matchPath } from "korvessa-ui/router/routes";
import { readUserAgent } from "korvessa-ui/util/user-agent";
import { textOf } from "korvessa-utilities/common/operation";
import { computeStyleFromWidgetData } from "korvessa-utilities/common/styles";
import { WidgetUtils } from "korvessa-utilities/common/widgets-utils";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CONFIGS } from "korvessa-utilities/constants/system-pages";

type Sheets = Readonly<{
  /** The sheets, and what saves the browser from computing them. */
  markup: string;
  /** What is seen first. */
  sight: string;
}>;

/**
 * Built once, when the module is loaded. The first match wins in findPage, so the order of CONFIGS
 * counts.
 */
const matchers = Object.entries(CONFIGS).map(([type, { route }]) => ({ type, matches: matchPath(route) }));

/** The page at an address, among those that its reader may see. */
function findPage(pages: readonly Document[], communityId: string, path: string): Document | undefined {
  const type = matchers.find(({ matches }) => matches(path))?.type;
  // An address of a system page is never looked up among the page routes. If the reader may not
  // see that page, the answer is undefined.
  if (type) return pages.find(({ systemPageType }) => systemPageType === type);
  const route = getCollection(COLLECTIONS_NAMES.PAGE_ROUTES).findOne({ communityId, route: path });
  return pages.find(({ _id }) => _id === route?.pageId);
}

/** What everybody is sent holds nothing of a page that is not for visitors. */
function isForVisitors(id: string | undefined): boolean {
  // The page is looked up by itself, since the list given to findPageStyles says what one reader
  // may see, not what visitors may.
  const page = getCollection(COLLECTIONS_NAMES.PAGES).findOne(id);
  return page !== undefined && mayOpen(page);
}

/** The same for all who begin on a page, until one of its documents changes. */
const known = new ResultCache<Sheets>({ keyPrefix: "findPageStyles", ignoreAppSettings: true });

type Place = Readonly<{
  communityId: string;
  siteId: string | null | undefined;
  path: string;
  userAgent: string;
  /** Those that the reader may see. */
  pages: readonly Document[];
}>;

/** The style sheets of the widgets with which an address begins, and what is seen first. */
export function findPageStyles({ communityId, siteId, path, userAgent, pages }: Place): Sheets | undefined {
  const sites = getCollection(COLLECTIONS_NAMES.SITES);
  // Without a siteId the community's default site decides on the layout.
  const site = siteId ? sites.findOne(siteId) : sites.findDefault(communityId);
  const page = findPage(pages, communityId, path);
  const layoutId = site?.getPageLayoutId(page?._id ?? "");
  // A missing page does not end the work, as the layout's sheets are of use without content. A
  // missing layout does.
  if (!layoutId) return undefined;
  const isMobile = readUserAgent(userAgent).isPhone;
  const contentId = textOf(page, "contentId");
  // The path is no part of the key, so /organizations/some and /organizations/other share an
  // entry. For layout L and content C on a phone the key is L,C,true.
  const sheets = known.recall([layoutId, contentId, isMobile].join(), () => {
    const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
    const contentIds = contentId ? WidgetUtils.getChildrenTreeIds(contentId) : [];
    // Filled while the widgets are gone through for the builder, and read by classesOf and
    // headingColorOf, which are therefore of use only after it.
    const settings = new Map<string, Readonly<{ _id: string }>>();
    const { style, script, classNames } = buildCssStylesForSSR(
      [...WidgetUtils.getChildrenTreeIds(layoutId), ...contentIds].flatMap((widgetConfigId) => {
        const data = computeStyleFromWidgetData({ widgetConfigId, community, isMobile });
        const { styleSetting, jssStyles, styleSettingsByType, stylesVersion = 0, stylesScope = "" } = data;
        // A widget that lacks one of these adds no sheet and is not entered in settings, so it has
        // no heading colour from there either.
        if (!styleSetting || !jssStyles || !styleSettingsByType) return [];
        settings.set(widgetConfigId, styleSetting);
        return [{ styleSetting, jssStyles, styleSettingsByType, stylesVersion, stylesScope }];
      }),
    );
    // The builder's class names are kept by the _id of the style setting, not of the widget, hence
    // the way through settings.
    const classesOf = (widgetConfigId: string) => classNames[settings.get(widgetConfigId)?._id ?? ""];
    const headingColorOf = (widgetConfigId: string) =>
      textOf(settings.get(widgetConfigId), "headingFontColor");
    const systemPageType = textOf(page, "systemPageType");
    return {
      markup: `<style>${style}</style><script>${script}</script>`,
      sight: drawFirstSight(contentIds, { community, systemPageType, classesOf, headingColorOf, isMobile }),
    };
  });
  // A copy is made because the cached object is shared by other calls and must keep its sight. The
  // sheets are sent in either case, and with no sight to hide the check is spared.
  return sheets.sight && !isForVisitors(page?._id) ? { ...sheets, sight: "" } : sheets;
}
