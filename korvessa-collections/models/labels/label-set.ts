import type { Cursor } from "korvessa-platform/collection/cursor";
import { getCollection } from "korvessa-platform/collection/registry";
import type { FieldChoice, Selector } from "korvessa-platform/documents/types";
import type Label from "korvessa-collections/models/labels/label";
import { LISTED_LABEL_FIELDS } from "korvessa-collections/models/labels/label";
import type Attribute from "korvessa-collections/models/profiles/attribute";
import { recordOf } from "korvessa-collections/models/record";
import labelSetSchema from "korvessa-schema/models/labels/label-set";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** A list of choices: the labels of tracks, of ribbons, of a question's answers. */
export default class LabelSet extends recordOf(labelSetSchema) {
  /** Without fields the labels come as lists need them. */
  getLabelsCursor(selector: Selector = {}, fields: FieldChoice | null = null): Cursor<Label> {
    return getCollection(COLLECTIONS_NAMES.LABELS).find(
      { labelSetId: this._id, ...selector },
      { fields: fields ?? LISTED_LABEL_FIELDS },
    );
  }

  getLabels(selector: Selector = {}, fields: FieldChoice = {}): Label[] {
    return this.getLabelsCursor(selector, fields).fetch();
  }

  labelsIds(): string[] {
    return this.getLabels().map(({ _id }) => _id);
  }

  /** The field of people, organisations or meetings whose choices these are. */
  getAttribute(): Attribute | undefined {
    return getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).findOne({ labelSetId: this._id });
  }

  attribute(): Attribute | undefined {
    return this.getAttribute();
  }
}
