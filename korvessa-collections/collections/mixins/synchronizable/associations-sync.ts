import { getCollection } from "korvessa-platform/collection/registry";
import { getChangedFields } from "korvessa-collections/collections/mixins/helpers";
import {
  copyOptions,
  counterpartsOf,
  type Source,
} from "korvessa-collections/collections/mixins/synchronizable/sync";
import { pick } from "korvessa-vendor/lodash";

/** A field that holds the id of a record, and by which fields the same record is known in another community. */
export type AssociationToSync = Readonly<{
  idField: string;
  collectionName: string;
  sameBy: readonly string[];
}>;

/** Lets the records in other communities refer to what stands there for the same thing, where there is such. */
export function syncAssociations({
  associations = [],
  ...source
}: Source & Readonly<{ associations?: readonly AssociationToSync[] | undefined }>): void {
  const { doc, prevDoc, options, collection } = source;
  const changed = getChangedFields({ fields: associations.map(({ idField }) => idField), doc, prevDoc });
  for (const { idField, collectionName, sameBy } of associations) {
    if (!(idField in changed)) continue;
    const { table } = getCollection(collectionName);
    const [associated] = table.find({ selector: { _id: doc[idField] } });
    if (!associated) continue;
    for (const { _id, communityId } of counterpartsOf(source)) {
      const [same] = table.find({ selector: { ...pick(associated, sameBy), communityId }, limit: 1 });
      if (same) collection.update(_id, { $set: { [idField]: same._id } }, copyOptions(options, communityId));
    }
  }
}
