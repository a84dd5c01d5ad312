/*
 * Publishes label sets and labels, each by the terms that the subscriber sends; only a set asked
 * for by its id brings documents of a second collection along.
 */
import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { LABEL_SETS, LABELS } = COLLECTIONS_NAMES;

/** A set without its labels would offer no choice. */
publication("labels/labelSets#byId", ({ find, selectWith }) => {
  const labelSets = find(LABEL_SETS, "id");
  // Labels are matched by their labelSetId against the _id of the set found.
  return [labelSets, selectWith([labelSets], "_id", LABELS, "labelSetId")];
});
publication("labels/labels#byIds", ({ find }) => find(LABELS, "ids"));
publication("labels/labels#byLabelSetId", ({ find }) => find(LABELS, "labelSetId"));
publication("labels/labels#bySearch", ({ find }) => find(LABELS, "search"));
