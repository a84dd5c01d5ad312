import { findEditedInstance } from "korvessa-api/api/surveys/methods/edit";
import { scoped } from "korvessa-api/utils/methods";
import { forMembers } from "korvessa-api/utils/methods/authorizable";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { identifiable } from "korvessa-schema/types/helpers";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { flag } from "korvessa-schema/types/optional";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const argumentSchema = identifiable("surveyInstanceId")
  /** What it shall be. Without it two who close a survey in the same moment would open it again. */
  .extend(schema({ isClosed: flag }))
  .extend(scopedSchema);

/** Ends the answering of a survey in one of its places, or opens it again. */
export const toggleIsClosedMethod = new ValidatedMethod<DocumentOf<typeof argumentSchema>, void>({
  name: "surveys/surveys#toggleIsClosed",
  schema: argumentSchema,
  isToggle: true,
  authorizable: forMembers,
  mixins: [scoped],
  run({ surveyInstanceId, isClosed }) {
    const instance = findEditedInstance(this, surveyInstanceId);
    if (!instance) return;
    const { _id, communityId } = instance;
    const instances = collectionHere(COLLECTIONS_NAMES.SURVEYS_INSTANCES);
    instances.update(_id, { $set: { isClosed: isClosed ?? !instance.isClosed } }, { communityId });
  },
});
