import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import type { Schema } from "korvessa-schema/schema";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { pick } from "korvessa-vendor/lodash";

type Record = Readonly<{
  collectionName: CollectionName;
  communityId: string;
  /** What all records of the collection have. Members change only those of its fields that are named here. */
  schema: Schema<object>;
  fields: readonly string[];
  /** Narrows the community's own fields. */
  attributes?: Selector;
  /** The labels that the record has by now. */
  labelsIds?: readonly string[] | undefined;
}>;

/**
 * Of what a client sends, the part that members may write: some fields, and those that the community has added and
 * lets them edit. Labels can stand for rights, so each of them belongs to such a field too; the others stay as they are.
 */
export function editableByMembers(
  given: Readonly<Fields>,
  { collectionName, communityId, schema, fields, attributes = {}, labelsIds = [] }: Record,
): Fields {
  const editable = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES)
    .find({ ...attributes, communityId, collectionName, isEditable: true })
    .fetch();
  const own = editable.flatMap(({ name }) => (name && !Object.hasOwn(schema.definition, name) ? name : []));
  const chosen = pick(given, [...fields, ...own]);
  const wanted = given["labelsIds"];
  if (!Array.isArray(wanted)) return chosen;
  const labelSetsIds = editable.flatMap(({ labelSetId }) => labelSetId ?? []);
  const isOpen = new Set(
    getCollection(COLLECTIONS_NAMES.LABELS)
      .find(
        { communityId, labelSetId: { $in: labelSetsIds }, _id: { $in: [...wanted, ...labelsIds] } },
        { fields: { _id: 1 } },
      )
      .map(({ _id }) => _id),
  );
  const kept = labelsIds.filter((id) => !isOpen.has(id));
  return { ...chosen, labelsIds: [...kept, ...wanted.filter((id) => isOpen.has(id))] };
}
