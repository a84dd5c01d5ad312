/*
 * Changes the position of a survey instance for callers who may edit it. Lookup and authorization
 * happen together in `findEditedInstance`, and only then does the collection reorder.
 */
import { findEditedInstance } from "korvessa-api/api/surveys/methods/edit";
import { scoped } from "korvessa-api/utils/methods";
import { forMembers } from "korvessa-api/utils/methods/authorizable";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { surveyMoveFormSchema } from "korvessa-schema/components/survey/form";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const argumentSchema = surveyMoveFormSchema.extend(scopedSchema);

/** Puts a survey at another place among those that are asked with it. Answers whether it has moved. */
export const moveSurveyMethod = new ValidatedMethod<DocumentOf<typeof argumentSchema>, boolean>({
  name: "surveys/surveysInstances#move",
  schema: argumentSchema,
  authorizable: forMembers,
  mixins: [scoped],
  // An omitted position means the first place, 0.
  run({ surveyInstanceId, position = 0 }) {
    const instance = findEditedInstance(this, surveyInstanceId);
    // False here means that the survey is not in the caller's event; otherwise the answer is that
    // of the collection's `move`.
    if (!instance) return false;
    const instances = collectionHere(COLLECTIONS_NAMES.SURVEYS_INSTANCES);
    return instances.move(surveyInstanceId, surveyInstanceId, position);
  },
});
