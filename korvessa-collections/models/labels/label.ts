import { recordOf } from "korvessa-collections/models/record";
import type { FieldChoice } from "korvessa-platform/documents/types";
import labelSchema from "korvessa-schema/models/labels/label";

/** What lists of labels leave out. */
export const LISTED_LABEL_FIELDS: FieldChoice = { needsToBeCounted: 0, isSample: 0 };

/** A tag. Its `collectionName` says what it tags. */
export default class Label extends recordOf(labelSchema) {}
