import type SurveyInstance from "korvessa-collections/models/survey-instance";
import authorizeSurveyEdit from "korvessa-api/utils/methods/authorize-survey";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * A survey in one of its places, for who may edit it there; nothing when it is there no longer. Whether the caller may
 * is for the server to say.
 */
export function findEditedInstance(call: MethodInvocation, _id: string): SurveyInstance | undefined {
  const { communityId, personId } = participant(call);
  const instances = collectionHere(COLLECTIONS_NAMES.SURVEYS_INSTANCES);
  const surveyInstance = instances.findOne({ _id, communityId });
  if (!call.isSimulation)
    authorizeSurveyEdit({ surveyInstance: surveyInstance ?? { communityId }, personId });
  return surveyInstance;
}
