import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import { MethodError } from "korvessa-platform/errors";
import { isAdministrator } from "korvessa-api/utils/access/standing";
import { callOperation } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";

type SurveyInstance = Readonly<{ entityCollectionName?: string; entityId?: string; communityId?: string }>;

function canEdit(
  { entityCollectionName, entityId, communityId }: SurveyInstance,
  personId?: string,
): boolean {
  if (entityCollectionName === COLLECTIONS_NAMES.MEETINGS) {
    const meeting = entityId && getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(entityId);
    return Boolean(meeting) && callOperation(meeting, "canEditSurveys", personId) === true;
  }
  return !isServer || isAdministrator(personId, communityId);
}

/** The surveys of a meeting are edited by those whom the meeting lets, all others by administrators. */
export default function authorizeSurveyEdit({
  surveyInstance,
  personId,
}: Readonly<{ surveyInstance: SurveyInstance; personId?: string | undefined }>): void {
  if (!canEdit(surveyInstance, personId))
    throw new MethodError(NOT_ALLOWED_ERROR, "The operation is not authorized.");
}
