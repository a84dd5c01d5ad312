/*
 * Provides an example label and an example label set, each with its schema and an update, keyed by
 * collection name.
 */
import labelSchema from "korvessa-schema/models/labels/label";
import labelSetSchema from "korvessa-schema/models/labels/label-set";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, sample, type Samples, STAMPS } from "./sample";

/**
 * Gives both documents the same community, stamps and isRemovable flag; a change here affects the
 * label and the set alike.
 */
const owned = { communityId: ID, isRemovable: true, ...STAMPS };

/**
 * The set starts with labelsCount 0, so its $inc leads to 1.
 */
export const labelsSamples: Samples = {
  [COLLECTIONS_NAMES.LABELS]: sample(
    labelSchema,
    {
      name: "Private",
      collectionName: "meetings",
      color: "#47555F",
      isSystem: true,
      key: "private",
      usedCount: 0,
      labelSetId: ID,
      position: 0,
      ...owned,
    },
    { $set: { color: "transparent" } },
  ),
  [COLLECTIONS_NAMES.LABEL_SETS]: sample(
    labelSetSchema,
    { name: "Tracks", collectionName: "meetings", labelsCount: 0, key: "tracks", ...owned },
    { $inc: { labelsCount: 1 } },
  ),
};
