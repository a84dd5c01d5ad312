/*
 * Takes the labels in `_updatedLabels` out of a record about to be written, stores them, and puts
 * their ids into `labelsIds`. The work is done in the hooks before an insert or update, thus
 * inside the transaction of that write, and a refusal takes the labels back as well. Both hooks
 * let the inner layers go first and work on their result.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document, Modifier } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import { type Fields, isFields } from "korvessa-platform/ejson";
import type { BeforeInsert, BeforeUpdate, Hooked } from "korvessa-collections/collections/mixins/hooks";
import type { Label as LabelFields } from "korvessa-schema/models/labels/label";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { uniq } from "korvessa-vendor/lodash";

type CollectionName = LabelFields["collectionName"];
type Owner = Readonly<{ communityId: unknown; collectionName: CollectionName }>;

/** The id of a label that a form has made or changed. */
function storeLabel(change: Readonly<Fields>, owner: Owner): string | undefined {
  const [name, labelSetId, color] = ["label", "labelSetId", "color"].map((field) => textOf(change, field));
  const communityId = textOf(owner, "communityId");
  // A label without a name, set or community is passed over: the caller drops the undefined, and
  // the record is written without it.
  if (!name || !labelSetId || !communityId) return undefined;
  const labels = getCollection(COLLECTIONS_NAMES.LABELS);
  const _id = textOf(change, "_id");
  // The update answers how many labels it changed. With 0, no label of this id exists in this
  // community and set, and the label is found or created by its name instead.
  const isKnown = _id && labels.update({ _id, communityId, labelSetId }, { $set: { name, color } });
  if (isKnown) return _id;
  return labels.findOrCreate({ name, color, communityId, labelSetId, collectionName: owner.collectionName });
}

function withLabels(
  { _updatedLabels: changes, ...fields }: Readonly<Fields>,
  owner: Owner,
  had: unknown,
): Fields {
  // `_updatedLabels` is already gone from `fields` here, so it is not stored even where no labels
  // are made.
  if (!Array.isArray(changes) || !isServer) return fields;
  const made = changes.filter(isFields).flatMap((change) => storeLabel(change, owner) ?? []);
  // Ids given in the same write win over those the record had. With `had` ["a"] and "b" made, the
  // result is ["a", "b"]; if the write also gives ["c"], it is ["c", "b"].
  const others = fields["labelsIds"] ?? had;
  return { ...fields, labelsIds: uniq([...(Array.isArray(others) ? others : []), ...made]) };
}

/** Forms make labels on the way: they are stored with the record that gets them, or not at all. */
const labelable =
  (collectionName: CollectionName) =>
  <Base extends Hooked>(base: Base) =>
    class Labelable extends base {
      override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
        const document = super.beforeInsert(given, options, context);
        const { communityId } = document;
        return withLabels(document, { communityId, collectionName }, []);
      }

      override beforeUpdate(...[selector, given, options, context]: BeforeUpdate): Modifier {
        const modifier = super.beforeUpdate(selector, given, options, context);
        if (!modifier.$set || !("_updatedLabels" in modifier.$set)) return modifier;
        // The modifier need not name the community or the present labels, so they are read from
        // the stored document. `changedIds` is filled in before this hook is called.
        const [changed]: readonly Document[] = this.table.find({
          selector: { _id: { $in: context.changedIds } },
          limit: 1,
        });
        const owner = { communityId: changed?.["communityId"], collectionName };
        return { ...modifier, $set: withLabels(modifier.$set, owner, changed?.["labelsIds"]) };
      }
    };

export default labelable;
