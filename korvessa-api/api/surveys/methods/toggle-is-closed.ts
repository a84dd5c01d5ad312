import { findEditedInstance } from "korvessa-api/api/surveys/methods/edit";
import { scoped } from "korvessa-api/utils/methods";
import { forMembers } from "korvessa-api/utils/methods/authorizable";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { identifiable } from "korvessa-schema/types/helpers";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const argumentSchema = identifiable("surveyInstanceId").extend(scopedSchema);

/** Ends the answering of a survey in one of its places, or opens it again. */
export const toggleIsClosedMethod = new ValidatedMethod<DocumentOf<typeof argumentSchema>, void>({
  name: "surveys/surveys#toggleIsClosed",
  schema: argumentSchema,
  isToggle: true,
  authorizable: forMembers,
  mixins: [scoped],
  run({ surveyInstanceId }) {
    const instance = findEditedInstance(this, surveyInstanceId);
    if (!instance) return;
    const { _id, communityId, isClosed } = instance;
    const instances = collectionHere(COLLECTIONS_NAMES.SURVEYS_INSTANCES);
    instances.update(_id, { $set: { isClosed: !isClosed } }, { communityId });
  },
});
