import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { type Fields, isFields } from "korvessa-platform/ejson";
import type { Attribute } from "korvessa-schema/models/profiles/attribute";
import type { Schema } from "korvessa-platform/schema/schema";
import { _console } from "korvessa-utilities/common/console";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { omit, pick } from "korvessa-vendor/lodash";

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

/** Labels have rules of their own. */
const LABELS: readonly string[] = ["labelsIds", "_updatedLabels"];

/** New labels of sets that members may add to. They change none that others have too. */
const newLabels = (changes: unknown, editable: readonly Readonly<Attribute>[]): Fields => {
  const isOpen = new Set(
    editable.flatMap(({ labelSetId, isEnabledForCustomLabels }) =>
      isEnabledForCustomLabels && labelSetId ? labelSetId : [],
    ),
  );
  const open = (Array.isArray(changes) ? changes.filter(isFields) : []).filter(({ labelSetId }) =>
    isOpen.has(String(labelSetId)),
  );
  return open.length > 0 ? { _updatedLabels: open.map((change) => omit(change, "_id")) } : {};
};

/** Whoever adds a field to a schema, and forgets it in a method's list, would take it for saved. */
function tellLeftOut(
  given: Readonly<Fields>,
  chosen: Readonly<Fields>,
  { collectionName, schema }: Record,
): void {
  const isLeftOut = (name: string) =>
    name in schema.definition && !(name in chosen) && !LABELS.includes(name);
  const names = Object.keys(given).filter(isLeftOut);
  if (names.length > 0)
    _console.warn(`Not saved, since members may not write it in ${collectionName}: ${names.join(", ")}`);
}

/**
 * Of what a client sends, the part that members may write: some fields, and those that the community has added and
 * lets them edit. Labels can stand for rights, so each of them belongs to such a field too; the others stay as they are.
 */
export function editableByMembers(given: Readonly<Fields>, record: Record): Fields {
  const { collectionName, communityId, schema, fields, attributes = {}, labelsIds = [] } = record;
  const editable = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES)
    .find({ ...attributes, communityId, collectionName, isEditable: true })
    .fetch();
  const own = editable.flatMap(({ name }) => (name && !Object.hasOwn(schema.definition, name) ? name : []));
  const labelsChanges = "_updatedLabels" in schema.definition ? given["_updatedLabels"] : undefined;
  const chosen = { ...pick(given, [...fields, ...own]), ...newLabels(labelsChanges, editable) };
  if (isDevelopment()) tellLeftOut(given, chosen, record);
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
