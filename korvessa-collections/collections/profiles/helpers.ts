import { getCollection } from "korvessa-platform/collection/registry";
import type { Document, Modifier, Selector } from "korvessa-platform/documents/types";
import { type Fields, stringify } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import type { WriteContext } from "korvessa-collections/collections/mixins/hooks";
import type Attribute from "korvessa-collections/models/profiles/attribute";
import attributeSchema from "korvessa-schema/models/profiles/attribute";
import {
  ATTRIBUTE_TYPE_BOOLEAN,
  ATTRIBUTE_TYPE_LINKS,
  ATTRIBUTE_TYPE_RATING,
} from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { LIST_FILTER_TYPES } from "korvessa-utilities/constants/list-filter";
import { GENERIC_LIST_ICON_SIZE } from "korvessa-utilities/constants/widgets";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";
import { isEqual, pick, uniqWith } from "korvessa-vendor/lodash";

type Previous = NonNullable<WriteContext["prevValues"]>;
type Records = Pick<Attribute, "collectionName" | "communityId">;

const RECORDS = ["collectionName", "communityId"] as const;
const recordsSchema = attributeSchema.pick(...RECORDS);

/** Ratings get their stars, yes and no their filter. */
export function setupDefaultValues({
  type,
  isRating = type === ATTRIBUTE_TYPE_RATING,
  isBoolean = type === ATTRIBUTE_TYPE_BOOLEAN,
  ...fields
}: Readonly<Fields>): Fields {
  return {
    ...fields,
    type,
    ...(Boolean(isRating) && {
      ratingCount: fields["ratingCount"] ?? 5,
      ratingIconType: fields["ratingIconType"] ?? "far fa-star",
      ratingIconSize: fields["ratingIconSize"] ?? GENERIC_LIST_ICON_SIZE.NORMAL,
    }),
    ...(Boolean(isBoolean) && { filterType: fields["filterType"] ?? LIST_FILTER_TYPES.BOOLEAN }),
  };
}

/** Leaves to a job what concerns all records of a kind. Its texts keep dates as dates. */
export function updateRecords(
  { collectionName, communityId }: Records,
  modifier: Modifier,
  selector: Selector = {},
): void {
  if (!isServer) return;
  const params = {
    filterType: "community",
    collectionName,
    selector: stringify({ communityId, ...selector }),
    modifier: stringify(modifier),
  };
  createJob({ type: JOB_TYPES.UPDATE_MANY, params });
}

/**
 * Has records written again, so that what depends on their attributes is computed anew. Of the answers to polls, which can
 * be very many, nothing does.
 */
export function touch(records: Records, selector?: Selector): void {
  if (records.collectionName !== COLLECTIONS_NAMES.SURVEYS_ANSWERS)
    updateRecords(records, { $set: { updatedAt: new Date() } }, selector);
}

export function clearValue({ names, ...records }: Records & Readonly<{ names: readonly string[] }>): void {
  updateRecords(records, { $unset: Object.fromEntries(names.map((name) => [name, ""])) });
}

/** Lets the attribute's labels act as permission roles. */
export function createPermissions(attribute: Attribute): void {
  const { communityId, collectionName } = attribute;
  const permissions = getCollection(COLLECTIONS_NAMES.PERMISSIONS);
  for (const labelId of attribute.getLabelSetLabelsIds())
    permissions.createPermissionForLabel({ labelId, communityId, collectionName });
}

export function handleIsUsedForPermissionsChanges(attribute: Attribute, previous: Previous): void {
  const { _id, communityId, isUsedForPermissions } = attribute;
  if (Boolean(isUsedForPermissions) === Boolean(previous[_id]?.["isUsedForPermissions"])) return;
  if (isUsedForPermissions) createPermissions(attribute);
  else {
    const labelId = { $in: attribute.getLabelSetLabelsIds() };
    getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES).remove({ communityId, labelId });
  }
  touch(attribute);
}

/** Records are found by what stands in such a field from then on, and no longer once it is none. */
export function handleIsSearchableChanges(attribute: Attribute, previous: Previous): void {
  if (Boolean(attribute.isSearchable) !== Boolean(previous[attribute._id]?.["isSearchable"]))
    touch(attribute);
}

/** Nobody is found any longer by what stood in fields that are gone. */
export function handleRemoval(removed: readonly Document[]): void {
  const searched = removed.filter(({ isSearchable }) => isSearchable).map((field) => pick(field, RECORDS));
  for (const records of uniqWith(searched, isEqual)) if (recordsSchema.accepts(records)) touch(records);
}

/** The first link of such an attribute leads to a record's page elsewhere. */
export function handleIsEnabledAsExternalLinkChanges(attribute: Attribute, previous: Previous): void {
  const { _id, type, name, isEnabledAsExternalLink } = attribute;
  const isChanged = Boolean(isEnabledAsExternalLink) !== Boolean(previous[_id]?.["isEnabledAsExternalLink"]);
  if (type !== ATTRIBUTE_TYPE_LINKS || !isChanged || !name) return;
  if (isEnabledAsExternalLink) touch(attribute, { [name]: { $elemMatch: { $exists: true } } });
  else clearValue({ ...recordsOf(attribute), names: ["externalProfileUrl"] });
}

const recordsOf = ({ collectionName, communityId }: Records): Records => ({ collectionName, communityId });
