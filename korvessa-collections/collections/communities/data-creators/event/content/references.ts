import { getCollection } from "korvessa-platform/collection/registry";
import {
  type Cloning,
  copyIdOf,
  findOriginal,
  type Resolvers,
} from "korvessa-collections/collections/communities/data-creators/event/content/cloning";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { pick } from "korvessa-vendor/lodash";

const {
  COMMUNITIES,
  LABELS,
  MAPS,
  MAPS_FEATURES,
  MESSAGES_FORUMS,
  PAGES,
  PAGE_ROUTES,
  PERMISSIONS_ROLES,
  SITES,
} = COLLECTIONS_NAMES;

/** Older events still have a page of this type. */
const NO_LONGER_MADE = "Sponsors";

/** The copy of a page. */
export function pageCopyOf(id: string, cloning: Cloning): string | undefined {
  const page = findOriginal(PAGES, id, cloning);
  if (page && page["presetPageType"] !== NO_LONGER_MADE) return copyIdOf(cloning, id);
  _console.error(page ? "We are not provisioning the Sponsors page anymore." : `Page ${id} does not exist.`);
  return undefined;
}

function pageRouteCopyOf(id: string, cloning: Cloning): string | undefined {
  const route = findOriginal(PAGE_ROUTES, id, cloning);
  if (!route) _console.error(`pageRoute ${id} does not exist.`);
  return route && pageCopyOf(String(route["pageId"]), cloning) && copyIdOf(cloning, id);
}

/** Labels that belong to no field are not copied: every event has them, under the same names. */
function labelCopyOf(id: string, cloning: Cloning): string | undefined {
  const copy = cloning.targetLabelsIdBySourceId[id];
  if (copy) return copy;
  const label = getCollection(LABELS).findOne({ _id: id, communityId: cloning.baseCommunityId });
  const named = label && pick(label, "name", "collectionName");
  return named && getCollection(LABELS).findOne({ ...named, communityId: cloning.communityId })?._id;
}

/** The role that stands for the same people or things in the new event. */
function roleCopyOf(id: string, cloning: Cloning): string | undefined {
  const { baseCommunityId, communityId } = cloning;
  const roles = getCollection(PERMISSIONS_ROLES);
  const role = roles.findOne({ _id: id, communityId: baseCommunityId });
  if (role?.name) return roles.findOrCreateByNameOrLabel(role.name, communityId);
  const labelId = role?.labelId;
  if (!labelId) return undefined;
  const copy = labelCopyOf(labelId, cloning);
  if (copy) return roles.findOrCreate({ communityId, labelId: copy });
  const name = getCollection(LABELS).findOne(labelId)?.name;
  return name ? roles.findOrCreateByNameOrLabel(name, communityId) : undefined;
}

/** A forum of the same name, without what people have written in the other one. */
function forumCopyOf(_id: string, { baseCommunityId, communityId }: Cloning): string | undefined {
  const forums = getCollection(MESSAGES_FORUMS);
  const [forum] = forums.table.find({ selector: { _id, communityId: baseCommunityId, removedAt: null } });
  if (!forum || forum["meetingId"] || forum["organizationId"]) return undefined;
  const known = { ...pick(forum, "name", "type"), communityId };
  const own = pick(forum, "description", "isPrivate", "hideFromIndex", "maxLevel");
  return forums.findOne(known)?._id ?? forums.insert({ ...own, ...known });
}

/** What ids mean, by the names of the fields that hold them, wherever these stand. */
export function sharedResolvers(cloning: Cloning): Resolvers {
  const label = (id: string) => labelCopyOf(id, cloning);
  const attribute = (id: string) => cloning.attributesIdsBySourceId[id];
  const survey = (id: string) => cloning.surveysIdsBySourceId[id];
  const site = (id: string) => (findOriginal(SITES, id, cloning) ? copyIdOf(cloning, id) : undefined);
  const stays = () => undefined;
  const map = (id: string) => (findOriginal(MAPS, id, cloning) ? copyIdOf(cloning, id) : undefined);
  const marked = { communityId: cloning.baseCommunityId };
  const place = (locationId: string) =>
    getCollection(MAPS_FEATURES).table.count({ selector: { ...marked, locationId }, limit: 1 }) > 0
      ? copyIdOf(cloning, locationId)
      : undefined;
  return {
    pageId: (id) => pageCopyOf(id, cloning),
    pageRouteId: (id) => pageRouteCopyOf(id, cloning),
    siteId: site,
    siteIds: site,
    labelId: label,
    labelsIds: label,
    attributeId: attribute,
    surveyId: survey,
    surveysIds: survey,
    rolesIds: (id) => roleCopyOf(id, cloning),
    forumId: (id) => forumCopyOf(id, cloning),
    // Sessions, people and companies are not taken over, nor are rooms that no map shows.
    entityId: stays,
    mapId: map,
    defaultMapId: map,
    locationId: place,
  };
}

/** The copies of the event's sites. Most events have one; some have a website beside the event app. */
export function siteCopiesOf(cloning: Cloning): readonly [string, ...string[]] {
  const selector = { communityId: cloning.baseCommunityId };
  const sites = getCollection(SITES).table.find({ selector, fields: { _id: 1 } });
  const [first, ...others] = sites.map(({ _id }) => copyIdOf(cloning, _id));
  if (first) return [first, ...others];
  const { name } = getCollection(COMMUNITIES).findOne(cloning.baseCommunityId) ?? {};
  throw new Error(`${name} has no pages yet that could be copied. A server makes them as soon as it runs.`);
}
