/*
 * Offers attributes by id or by collection name, the latter also with the label sets they point to
 * and those sets' labels.
 */
import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { LABEL_SETS, LABELS, PROFILES_ATTRIBUTES } = COLLECTIONS_NAMES;

/* The fields that a community has added to its people, organisations and meetings. */

publication("profiles/attributes#byId", ({ find }) => find(PROFILES_ATTRIBUTES, "id"));
publication("profiles/attributes#byCollectionName", ({ find }) =>
  find(PROFILES_ATTRIBUTES, "collectionName"),
);

publication("profiles/attributes#byCollectionName(withLabelSetsLabels)", ({ terms, find, select }) => {
  const { collectionName, ignoreLabels } = terms;
  // Only `collectionName` is handed on, so other terms of the client, such as filters, have no
  // effect here.
  const attributes = find(PROFILES_ATTRIBUTES, "collectionName", { collectionName });
  const labelSetsIds = attributes.values("labelSetId");
  return [
    attributes,
    select(LABEL_SETS, { _id: { $in: labelSetsIds } }),
    ignoreLabels !== true && select(LABELS, { labelSetId: { $in: labelSetsIds } }),
  ];
});
