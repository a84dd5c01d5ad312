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
  const { survey, attributes, surveyInstance } = getDefaultPollData(meeting);
  const surveys = getCollection(COLLECTIONS_NAMES.SURVEYS);
  const surveyId = surveys.insert({ ...survey, entityCount: 1 });
  const questions = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES);
  const attributesIds = attributes.map((attribute) => questions.insert({ ...attribute, surveyId }));
  surveys.update(surveyId, { $set: { attributesIds } }, { noHooks: true });
  getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES).insert({
    ...surveyInstance,
    type: survey.type,
    surveyId,
  });
}
