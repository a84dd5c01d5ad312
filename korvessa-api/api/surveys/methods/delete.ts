/*
 * Deletes a survey from one place, once the caller is known to be allowed to edit it there. The
 * lookup also does the authorization, so it has to stay ahead of the deletion.
 */
import { findEditedInstance } from "korvessa-api/api/surveys/methods/edit";
import { scoped } from "korvessa-api/utils/methods";
import { forMembers } from "korvessa-api/utils/methods/authorizable";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { surveyDeleteFormSchema } from "korvessa-schema/components/survey/form";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const argumentSchema = surveyDeleteFormSchema.extend(scopedSchema);

/** Takes a survey away from one of its places, with what was answered there; from the last one altogether. */
export const deleteSurveyMethod = new ValidatedMethod<DocumentOf<typeof argumentSchema>, void>({
  name: "surveys/surveys#delete",
  schema: argumentSchema,
  authorizable: forMembers,
  mixins: [scoped],
  run({ surveyInstanceId }) {
    const instance = findEditedInstance(this, surveyInstanceId);
    // A survey already gone ends the call quietly, so deleting twice does no harm. On the server,
    // authorization has run by then even for a missing survey.
    if (!instance) return;
    const { communityId } = instance;
    collectionHere(COLLECTIONS_NAMES.SURVEYS).deleteSurvey({ communityId, surveyInstanceId });
  },
});
