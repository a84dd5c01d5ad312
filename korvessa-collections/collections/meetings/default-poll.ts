/*
 * Describes a poll with a single text question for a meeting's speaker and stores it on the
 * server. The description holds the survey, its attribute and the link to the meeting in one
 * object; storing takes the link out and uses it last, because it needs the id that the survey
 * gets when it is inserted.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import { ATTRIBUTE_TYPE_STRING } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SURVEY_RESULT_TYPES, SURVEY_TYPES } from "korvessa-utilities/constants/surveys";

/** Every public meeting begins with a place for questions to its speaker. */
export const getDefaultPollData = ({
  communityId,
  meetingId,
}: Readonly<{ communityId: string; meetingId: string }>) => ({
  communityId,
  survey: {
    communityId,
    type: SURVEY_TYPES.POLL,
    callToActionLabel: "Ask question",
    name: "Questions for the speaker",
    entityCollectionName: COLLECTIONS_NAMES.MEETINGS,
  },
  attributes: [
    {
      communityId,
      label: "Enter your questions for the speaker",
      collectionName: COLLECTIONS_NAMES.SURVEYS_ANSWERS,
      group: "Basics",
      type: ATTRIBUTE_TYPE_STRING,
      optional: false,
      isSortable: true,
      isSearchable: true,
      isFilterable: true,
      isEditable: true,
      resultType: SURVEY_RESULT_TYPES.LIST,
    },
  ],
  surveyInstance: { communityId, entityId: meetingId, entityCollectionName: COLLECTIONS_NAMES.MEETINGS },
});

/** Stores the questions for the speaker: a poll of its own, asked at this meeting. */
export function createDefaultPoll(meeting: Readonly<{ communityId: string; meetingId: string }>): void {
  if (!isServer) return;
  // What is left in poll is communityId, survey and attributes.
  const { surveyInstance, ...poll } = getDefaultPollData(meeting);
  const surveys = getCollection(COLLECTIONS_NAMES.SURVEYS);
  const { insertedId } = surveys.upsertSurvey(null, poll);
  // Without an insertedId there is no survey to point at, so the meeting is not linked to
  // anything.
  if (insertedId) surveys.assignToEntity({ ...surveyInstance, surveysIds: [insertedId] });
}
