/*
 * Tells administrators whether a label is still free among the attributes of one collection in
 * their community. The stored labels are fetched and compared in memory, and a simulation answers
 * null instead of guessing.
 */
import { scoped } from "korvessa-api/utils/methods";
import { forAdministrators } from "korvessa-api/utils/methods/authorizable";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const argumentSchema = schema({
  /** The attribute that is to have the label, unless it is new. */
  _id: { ...Id, optional: true },
  label: String,
  collectionName: String,
}).extend(scopedSchema);

/**
 * Both sides of the comparison go through this, so " Company " and "company" count as one label.
 */
const sameAs = (label: string): string => label.trim().toLowerCase();

/** Whether no other question about the same records is called so. */
export const isLabelAvailable = new ValidatedMethod<DocumentOf<typeof argumentSchema>, boolean | null>({
  name: "profiles/attributes#isLabelAvailable",
  schema: argumentSchema,
  isCleaned: true,
  isRead: true,
  authorizable: forAdministrators,
  mixins: [scoped],
  run({ _id, label, collectionName }) {
    const { isSimulation, communityId } = this;
    if (isSimulation) return null;
    // An attribute being edited is left out of the search, or its own unchanged label would count
    // as taken. Without _id all attributes of that collection are compared.
    const others = { communityId, collectionName, ...(_id && { _id: { $ne: _id } }) };
    // An attribute without a label is compared as an empty one, so a label of blanks is refused
    // once such an attribute exists.
    return !getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES)
      .find(others, { fields: { label: 1 } })
      .fetch()
      .some((attribute) => sameAs(attribute.label ?? "") === sameAs(label));
  },
});
