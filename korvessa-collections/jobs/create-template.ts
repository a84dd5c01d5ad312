import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { othersTurn } from "korvessa-platform/turns";
import type Community from "korvessa-collections/models/communities/community";
import type Site from "korvessa-collections/models/site";
import { changeTheme } from "korvessa-collections/templates/defaults/change-theme";
import { EventApp } from "korvessa-collections/templates/defaults/layouts";
import { fillMenu } from "korvessa-collections/templates/defaults/menus";
import { getPresetPagesList, SYSTEM_PAGE_TEMPLATES } from "korvessa-collections/templates/defaults/pages";
import { HOME_BUTTONS } from "korvessa-collections/templates/defaults/pages/home";
import { storePage } from "korvessa-collections/templates/defaults/store-page";
import { Id, schema } from "korvessa-schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { valuesOf } from "korvessa-utilities/constants/table";
import { THEMES } from "korvessa-utilities/constants/themes";
import WIDGETS from "korvessa-utilities/constants/widgets";

const theme = { type: String, optional: true, allowedValues: valuesOf(THEMES) } as const;

const wanted = schema({
  accountId: Id,
  communityId: Id,
  /** Given for a new community: whether it has the pages of another event. */
  hasClonedContent: { type: Boolean, optional: true },
  /** Given for one whose theme has changed. */
  theme,
  prevTheme: theme,
});

function findOrCreateSite({ _id: communityId, theme }: Community): Site | undefined {
  const sites = getCollection(COLLECTIONS_NAMES.SITES);
  return atomic(() => {
    const present = sites.findDefault(communityId);
    return present ?? sites.findOne(sites.insert(EventApp.build({}, { scope: { communityId, theme } })));
  });
}

/** The main menu, and the buttons of the home page. */
function fillMenus(community: Community, site: Site): void {
  const { _id: communityId } = community;
  const menus = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).find({
    communityId,
    $or: [{ widgetType: WIDGETS.NAVIGATION, siteId: site._id }, { widgetName: HOME_BUTTONS }],
  });
  for (const { _id } of menus.fetch()) atomic(() => fillMenu(community, site._id, _id));
}

/** Builds the pages that are missing, one at a time. Copied ones were chosen, so only what the system needs is added. */
async function createPages(job: Job, community: Community, hasClonedContent: boolean): Promise<void> {
  const { _id: communityId } = community;
  const site = findOrCreateSite(community);
  if (!site) throw new Error(`Community "${communityId}" has no site for its pages`);
  const pages = getCollection(COLLECTIONS_NAMES.PAGES);
  const templates = [
    ...(hasClonedContent ? [] : Object.entries(getPresetPagesList())).map(
      ([presetPageType, template]) => [{ presetPageType }, template] as const,
    ),
    ...Object.entries(SYSTEM_PAGE_TEMPLATES).map(
      ([systemPageType, template]) => [{ systemPageType }, template] as const,
    ),
  ];
  for (const [type, template] of templates) {
    job.signal.throwIfAborted();
    if (!pages.findOne({ ...type, communityId })) storePage(template, community, site);
    await othersTurn();
  }
  if (!hasClonedContent) fillMenus(community, site);
  if (community.isCreatingTemplate)
    getCollection(COLLECTIONS_NAMES.COMMUNITIES).update(communityId, { $set: { isCreatingTemplate: false } });
}

/** Gives a new community its pages, or brings those of another one to its new theme. */
async function createTemplate(job: Job): Promise<void> {
  const { communityId, hasClonedContent, theme, prevTheme } = wanted.parse(job.data);
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  if (!community) return;
  if (hasClonedContent !== undefined) return createPages(job, community, hasClonedContent);
  if (!theme || !prevTheme || theme === prevTheme) return;
  for (const page of getCollection(COLLECTIONS_NAMES.PAGES).find({ communityId }).fetch()) {
    job.signal.throwIfAborted();
    changeTheme(page, prevTheme, theme);
    await othersTurn();
  }
}

handleJobs(JOB_TYPES.CREATE_TEMPLATE, createTemplate);
