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
