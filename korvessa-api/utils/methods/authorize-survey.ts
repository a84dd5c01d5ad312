/*
 * Decides whether a person may edit a survey, and throws if not. The survey's type is looked at
 * first, then the kind of entity it belongs to, and the first branch that fits settles the matter.
 * In the browser only surveys of meetings are really checked; the others pass there and are
 * decided on the server.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import { MethodError } from "korvessa-platform/errors";
import { isAdministrator, isStaffOf } from "korvessa-api/utils/access/standing";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";
import { SURVEY_TYPES } from "korvessa-utilities/constants/surveys";

const { MEETINGS, ORGANIZATIONS_PROFILES } = COLLECTIONS_NAMES;

type SurveyInstance = Readonly<{
  type?: string | undefined;
  entityCollectionName?: string | undefined;
  entityId?: string | undefined;
  communityId?: string | undefined;
}>;

function canEdit(
  { type, entityCollectionName, entityId, communityId }: SurveyInstance,
  personId: string | undefined,
): boolean {
  // The same questions are asked at all sessions.
  if (type === SURVEY_TYPES.EVALUATION) return !isServer || isAdministrator(personId, communityId);
  // The community, when given, is part of the search, so the id of another community's document
  // finds nothing. Without an id no search is made.
  const entity = entityId && { _id: entityId, ...(communityId && { communityId }) };
  // The meeting alone decides, with no later test for administrators; one that is not found
  // refuses.
  if (entityCollectionName === MEETINGS) {
    const meeting = entity ? getCollection(MEETINGS).findOne(entity) : undefined;
    return meeting?.canEditSurveys(personId) ?? false;
  }
  if (!isServer || isAdministrator(personId, communityId)) return true;
  if (entityCollectionName !== ORGANIZATIONS_PROFILES || !entity) return false;
  // A profile that is not found leaves this undefined, which refuses.
  const organizationId = getCollection(ORGANIZATIONS_PROFILES).findOne(entity)?.organizationId;
  return organizationId !== undefined && isStaffOf(organizationId, personId, communityId);
}

/**
 * The surveys of a meeting are edited by those whom the meeting lets, those of a booth by its staff and by
 * administrators, and all others by administrators.
 */
export default function authorizeSurveyEdit({
  surveyInstance,
  personId,
}: Readonly<{ surveyInstance: SurveyInstance; personId?: string | undefined }>): void {
  if (!canEdit(surveyInstance, personId))
    throw new MethodError(NOT_ALLOWED_ERROR, "The operation is not authorized.");
}
