import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import type { JobData } from "korvessa-platform/jobs/job-document";
import { outbox } from "korvessa-platform/jobs/outbox";
import { eachInBatches, inBatches } from "korvessa-platform/store/batches";
import { currentStore } from "korvessa-platform/store/current";
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import type { Cloning } from "korvessa-collections/collections/communities/data-creators/event/content/cloning";
import {
  cloneMap,
  cloneMark,
} from "korvessa-collections/collections/communities/data-creators/event/content/maps";
import {
  cloneCommunitySite,
  cloneFilter,
  cloneMenu,
  cloneNavLink,
  clonePage,
  clonePageRoute,
  widgetsOf,
} from "korvessa-collections/collections/communities/data-creators/event/content/pages";
import {
  siteCopiesOf,
  pageCopyOf,
} from "korvessa-collections/collections/communities/data-creators/event/content/references";
import { cloneWidgetTree } from "korvessa-collections/collections/communities/data-creators/event/content/widgets";
import { baseOf, type CopiedIds } from "korvessa-collections/collections/communities/data-creators/helpers";
import { createTemplate } from "korvessa-collections/collections/communities/data-creators/template";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { COMMUNITIES, FILTERS, MAPS, MAPS_FEATURES, NAV_LINKS, PAGES, PAGE_ROUTES, SITES, WIDGET_CONFIGS } =
  COLLECTIONS_NAMES;

const CLONE_CONTENT = "cloneContent";

type Step = Readonly<{
  called: string;
  collectionName: string;
  clone: (original: Document, cloning: Cloning) => void;
}>;

/**
 * Layouts go first, since pages refer to their sections; menus go before their links, lists before their filters, and
 * floor plans before the places on them.
 */
const STEPS: readonly Step[] = [
  { called: "layout", collectionName: SITES, clone: cloneCommunitySite },
  { called: "pages", collectionName: PAGES, clone: clonePage },
  { called: "page routes", collectionName: PAGE_ROUTES, clone: clonePageRoute },
  { called: "menus", collectionName: WIDGET_CONFIGS, clone: cloneMenu },
  { called: "navLinks", collectionName: NAV_LINKS, clone: cloneNavLink },
  { called: "filters", collectionName: FILTERS, clone: cloneFilter },
  { called: "floor plans", collectionName: MAPS, clone: cloneMap },
  { called: "places on them", collectionName: MAPS_FEATURES, clone: cloneMark },
];

function idsIn(value: unknown): CopiedIds {
  const entries = Object.entries(isFields(value) ? value : {});
  return Object.fromEntries(entries.flatMap(([id, copy]) => (typeof copy === "string" ? [[id, copy]] : [])));
}

/** A page may hold more widgets than can be copied in one turn. Here each has its own; the page comes afterwards. */
async function cloneWidgets(cloning: Cloning, unlessStopped: (work: () => void) => void): Promise<void> {
  const selector = { communityId: cloning.baseCommunityId };
  for (const page of getCollection(PAGES).table.find({
    selector,
    fields: { contentId: 1, listWidgetId: 1 },
  })) {
    const pageId = pageCopyOf(page._id, cloning);
    const clone = (id: string): void => unlessStopped(() => cloneWidgetTree(id, cloning, pageId));
    if (pageId) await inBatches(currentStore(), widgetsOf(page, cloning), clone);
  }
}

/** Works through the other event in short turns, between which others get theirs. After a stop it goes on. */
export async function cloneAll(data: JobData, { signal }: Readonly<{ signal: AbortSignal }>): Promise<void> {
  const communityId = String(data["communityId"]);
  const baseCommunityId = String(data["baseCommunityId"]);
  const cloning: Cloning = {
    communityId,
    baseCommunityId,
    targetLabelsIdBySourceId: idsIn(data["targetLabelsIdBySourceId"]),
    attributesIdsBySourceId: idsIn(data["attributesIdsBySourceId"]),
    surveysIdsBySourceId: idsIn(data["surveysIdsBySourceId"]),
  };
  const communities = getCollection(COMMUNITIES);
  // Whoever removes the new event meanwhile wants nothing more to be put there.
  const isWanted = (): boolean => communities.table.count({ selector: { _id: communityId }, limit: 1 }) > 0;
  const unlessStopped = (work: () => void): void => {
    signal.throwIfAborted();
    if (isWanted()) work();
  };
  for (const { called, collectionName, clone } of STEPS) {
    logObjectCreation(`Start cloning ${called}...`);
    if (collectionName === PAGES) await cloneWidgets(cloning, unlessStopped);
    const work = (original: Document): void => unlessStopped(() => clone(original, cloning));
    const mark = `${CLONE_CONTENT}/${communityId}/${collectionName}`;
    await eachInBatches(currentStore(), collectionName, { communityId: baseCommunityId }, work, { mark });
  }
  if (isWanted()) createTemplate({ accountId: String(data["accountId"]), communityId }, true);
}

if (isServer) outbox.define(CLONE_CONTENT, { run: cloneAll });

/**
 * Takes over the sites of an event with their layouts, pages, addresses and menus, and its floor plans. There may be thousands of widgets,
 * so this begins when the new event is stored; the call that has made it waits for the end.
 */
export const cloneContent: Creator = (context) => {
  const { communityId, accountId } = context;
  const { targetLabelsIdBySourceId = {}, attributesIdsBySourceId = {}, surveysIdsBySourceId = {} } = context;
  const { _id: baseCommunityId } = baseOf(context);
  const ids = { targetLabelsIdBySourceId, attributesIdsBySourceId, surveysIdsBySourceId };
  const cloning = { communityId, baseCommunityId, ...ids };
  // Refuses an event without a site before anything is stored.
  siteCopiesOf(cloning);
  outbox.add(CLONE_CONTENT, { accountId, ...cloning });
};
