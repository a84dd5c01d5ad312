import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { now } from "korvessa-platform/reactivity/now";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SURVEY_TYPES } from "korvessa-utilities/constants/surveys";
import type { Condition } from "./rules";
import { SharedAnswer } from "./shared-answer";
import { textsIn, textsOf, type Viewer } from "./viewer";

const { MEETINGS, MEETINGS_MEMBERSHIPS, MEETINGS_ROLES, SURVEYS, SURVEYS_INSTANCES } = COLLECTIONS_NAMES;

/**
 * What waits for its meeting to begin: surveys in some places, and those that are asked nowhere else. How sessions are
 * rated is no secret: phones have it before, since a hall may have no connection.
 */
const waiting = new SharedAnswer((communityId: string) => {
  const instances = getCollection(SURVEYS_INSTANCES);
  const hidden = instances
    .find(
      {
        communityId,
        hideFromAttendeesUntilSessionStart: true,
        entityCollectionName: MEETINGS,
        type: { $ne: SURVEY_TYPES.EVALUATION },
      },
      { fields: { entityId: 1, surveyId: 1 } },
    )
    .documents();
  const meetingsIds = textsIn(hidden, "entityId");
  const later = textsOf(MEETINGS, { _id: { $in: meetingsIds }, startsAt: { $gt: now() } }, "_id");
  const waitingNow = hidden.filter(({ entityId }) => later.some((id) => id === entityId));
  const instancesIds = textsIn(waitingNow, "_id");
  const surveysIds = textsIn(waitingNow, "surveyId");
  const elsewhere = { surveyId: { $in: surveysIds }, _id: { $nin: instancesIds }, removedAt: null };
  const askedElsewhere = new Set(textsOf(SURVEYS_INSTANCES, elsewhere, "surveyId"));
  return { instancesIds, surveysIds: surveysIds.filter((id) => !askedElsewhere.has(id)) };
});

/** How somebody has rated a session no administrator's browser gets either. */
export const answersToPolls: Condition = ({ communityId }) =>
  communityId
    ? notAmong("surveyId", textsOf(SURVEYS, { communityId, type: SURVEY_TYPES.EVALUATION }, "_id"))
    : undefined;

const notAmong = (field: string, ids: readonly string[]): Selector =>
  ids.length > 0 ? { [field]: { $nin: ids } } : {};

/** The surveys that are asked by now, wherever they are. */
export const askedByNow: Condition = ({ communityId }) =>
  communityId ? notAmong("_id", waiting.of(communityId).instancesIds) : undefined;

/** What belongs to no survey that has yet to be asked; `field` names the survey. */
export const ofSurveysAskedByNow =
  (field: string): Condition =>
  ({ communityId }) =>
    communityId ? notAmong(field, waiting.of(communityId).surveysIds) : undefined;

/** The surveys of the meetings at which they speak or which they host. */
export function preparedBy({ communityId, personId }: Viewer): Selector | undefined {
  if (!communityId || !personId) return undefined;
  const speaks = { communityId, $or: [{ isSystem: { $ne: true } }, { enabledForWebinarHost: true }] };
  const rolesIds = { $in: textsOf(MEETINGS_ROLES, speaks, "_id") };
  const own = { communityId, personId, rolesIds, removedAt: null };
  const meetingsIds = textsOf(MEETINGS_MEMBERSHIPS, own, "meetingId");
  return meetingsIds.length > 0
    ? { entityCollectionName: MEETINGS, entityId: { $in: meetingsIds } }
    : undefined;
}

/** The same, where a document names its survey in `field`. */
export const ofSurveysPreparedBy =
  (field: string): Condition =>
  (viewer) => {
    const prepared = preparedBy(viewer);
    return prepared && { [field]: { $in: textsOf(SURVEYS_INSTANCES, prepared, "surveyId") } };
  };
