import { getCollection } from "korvessa-platform/collection/registry";
import type { RoleName } from "korvessa-collections/collections/permissions/access-roles";
import { encodeSegment } from "korvessa-utilities/common/routes";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PAGE_MODES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { CONFIGS as PRESET_PAGES } from "korvessa-utilities/constants/preset-pages";
import { CONFIGS as SYSTEM_PAGES } from "korvessa-utilities/constants/system-pages";
import slug from "korvessa-vendor/slugs";

type Typed = Readonly<{ systemPageType?: unknown; presetPageType?: unknown }>;

/** What is laid down for pages of a type: their path and their roles. */
export function configOf({ systemPageType, presetPageType }: Typed) {
  const byType = [...Object.entries(SYSTEM_PAGES), ...Object.entries(PRESET_PAGES)];
  const find = (type: unknown) => byType.find(([name]) => name === type)?.[1];
  return find(systemPageType) ?? find(presetPageType);
}

/** As what permissions speak of a page. Only those whom its mode names see what others don't. */
export function getCustomRoleNames(
  page: Typed & Readonly<{ _mode?: unknown }>,
  customRoleNames: readonly RoleName[] = [],
): RoleName[] {
  const { _mode = PAGE_MODES.DEFAULT } = page;
  const own = customRoleNames.length === 0 ? [TARGET_ROLES.PAGE] : [];
  const byMode = new Map<unknown, readonly RoleName[]>([
    [PAGE_MODES.DEFAULT, own],
    [PAGE_MODES.PRIVATE, [...own, TARGET_ROLES.PAGE_PRIVATE]],
    [PAGE_MODES.CUSTOM, customRoleNames],
  ]);
  return [...(configOf(page)?.roles ?? []), ...(byMode.get(_mode) ?? [])];
}

type Routed = Readonly<{ _id: string; communityId: string; name: string; siteId?: string | undefined }>;

/** Makes a page reachable on its site, or on all sites of the community. Answers the id of the page route. */
export function createPageRoute(
  { _id: pageId, communityId, name, siteId }: Routed,
  { route = `/${encodeSegment(slug(name)) || pageId}` }: Readonly<{ route?: string | undefined }> = {},
): string {
  const sites = getCollection(COLLECTIONS_NAMES.SITES).table;
  const siteIds = siteId
    ? [siteId]
    : sites.find({ selector: { communityId }, fields: { _id: 1 } }).map(({ _id }) => _id);
  return getCollection(COLLECTIONS_NAMES.PAGE_ROUTES).insert({ pageId, communityId, route, siteIds });
}
