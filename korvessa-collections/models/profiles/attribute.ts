/*
 * Describes one field or question and looks up what it refers to: its label set, the labels in
 * that set and its survey. The lookups build on each other, from cursor to fetched records to bare
 * ids, so a change to a cursor method reaches those that follow it. Without a labelSetId or
 * surveyId no collection is queried, and the result is null, undefined or an empty list, depending
 * on the method.
 */
import type { Cursor } from "korvessa-platform/collection/cursor";
import { getCollection } from "korvessa-platform/collection/registry";
import type { FieldChoice } from "korvessa-platform/documents/types";
import { mix } from "korvessa-collections/helpers/mix";
import type Label from "korvessa-collections/models/labels/label";
import type LabelSet from "korvessa-collections/models/labels/label-set";
import hasLabels from "korvessa-collections/models/mixins/has-labels";
import { recordOf } from "korvessa-collections/models/record";
import type Survey from "korvessa-collections/models/survey";
import attributeSchema from "korvessa-schema/models/profiles/attribute";
import { ATTRIBUTE_TYPE_LABELS } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** A field that a community has added to its records, or a question of a survey. */
export default class Attribute extends mix(
  recordOf(attributeSchema),
  hasLabels({ labelsKey: "suggestedLabelsIds" }),
) {
  isLabel(): boolean {
    return this.type === ATTRIBUTE_TYPE_LABELS;
  }

  getLabelSetCursor(): Cursor<LabelSet> | null {
    return this.labelSetId ? getCollection(COLLECTIONS_NAMES.LABEL_SETS).find(this.labelSetId) : null;
  }

  getLabelSet(): LabelSet | null {
    // The search is by id, so the first record is the only one to expect; a set that is not found
    // becomes null.
    return this.getLabelSetCursor()?.fetch()[0] ?? null;
  }

  labelSet(): LabelSet | null {
    return this.getLabelSet();
  }

  /** A browser often has the labels without their set. */
  getLabelSetLabelsCursor(fields: FieldChoice = {}): Cursor<Label> | undefined {
    const { labelSetId } = this;
    return labelSetId ? getCollection(COLLECTIONS_NAMES.LABELS).find({ labelSetId }, { fields }) : undefined;
  }

  /** The choices that the attribute offers. */
  getLabelSetLabels(fields: FieldChoice = {}): Label[] {
    return this.getLabelSetLabelsCursor(fields)?.fetch() ?? [];
  }

  getLabelSetLabelsIds(): string[] {
    // Only the ids are read here, so no other field of the labels is requested.
    return this.getLabelSetLabels({ _id: 1 }).map(({ _id }) => _id);
  }

  getSurvey(): Survey | undefined {
    return this.surveyId ? getCollection(COLLECTIONS_NAMES.SURVEYS).findOne(this.surveyId) : undefined;
  }
}
