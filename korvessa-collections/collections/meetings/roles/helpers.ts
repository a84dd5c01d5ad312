import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { omit } from "korvessa-vendor/lodash";

/** Where a label belongs is not for its description to say. */
const OWN_PLACE = ["_id", "communityId", "collectionName", "labelSetId"];

/** The label that a form describes: one that is there, by its id or key, or else a new ribbon. */
export function findOrCreateLabelByNameOrId({
  communityId,
  _label,
}: Readonly<{ communityId: string; _label: Fields | null | undefined }>): string | null {
  if (!_label) return null;
  const labels = getCollection(COLLECTIONS_NAMES.LABELS);
  const id = textOf(_label, "_id") ?? textOf(_label, "key");
  const present = id && labels.findOne({ _id: id, communityId });
  if (present) return present._id;
  const collectionName = COLLECTIONS_NAMES.PEOPLE_PROFILES;
  const ribbons = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).findOne({
    communityId,
    collectionName,
    isRibbons: true,
  });
  const name = textOf(_label, "name") ?? id;
  if (!ribbons?.labelSetId || !name) return null;
  return labels.findOrCreate({
    _addToSuggestedLabels: true,
    ...omit(_label, OWN_PLACE),
    name,
    communityId,
    collectionName,
    labelSetId: ribbons.labelSetId,
  });
}

/** Lets those who carry the label see meetings that are still rehearsed. */
export function findOrCreateHiddenMeetingPermission({
  communityId,
  labelId,
}: Readonly<{ communityId: string; labelId: string }>): string {
  return getCollection(COLLECTIONS_NAMES.PERMISSIONS).createWithRoles({
    communityId,
    source: { labelId },
    can: [CRUD.READ],
    group: GROUPS.MEETINGS,
    target: TARGET_ROLES.MEETING_DRY_RUN,
  });
}
