import { type DocumentOf, Id, Integer, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { flag, text } from "korvessa-schema/types/optional";
import orderable from "korvessa-schema/types/orderable";
import removable from "korvessa-schema/types/removable";
import timestamps from "korvessa-schema/types/timestamps";
import {
  SURVEY_DEFAULT_TYPE,
  SURVEY_ENTITY_COLLECTIONS,
  SURVEY_TYPES_VALUES,
} from "korvessa-utilities/constants/surveys";
import { valuesOf } from "korvessa-utilities/constants/table";

const free = { type: Object, blackbox: true, optional: true, defaultValue: {} } as const;

/** A survey as it is asked in one place, such as a poll in a meeting, with its results there. */
export const surveyInstanceSchema = schema(
  {
    surveyId: Id,
    type: { ...text, allowedValues: SURVEY_TYPES_VALUES, defaultValue: SURVEY_DEFAULT_TYPE },
    entityCollectionName: { ...text, allowedValues: valuesOf(SURVEY_ENTITY_COLLECTIONS) },
    entityId: { ...Id, optional: true },
    onlySpeakersCanViewResults: flag,
    hideFromAttendeesUntilSessionStart: flag,
    lastResponseAt: { type: Date, optional: true },
    answersCount: { type: Integer, optional: true, defaultValue: 0, min: 0 },
    /**
     * The results, by question. Free answers name who gave them. With `onlySpeakersCanViewResults` the
     * publication withholds them from the other members.
     */
    summary: { ...free, readers: "members" },
    /** What moderators have hidden of the free answers, by question. */
    hiddenAnswers: { ...free, readers: "owner" },
    /** The results in the making. */
    _summary: { ...free, readers: "nobody" },
    _summaryUpdateCount: { type: Integer, optional: true, readers: "nobody" },
    _summaryUpdatedAt: { type: Date, optional: true, readers: "nobody" },
    isClosed: { ...flag, defaultValue: false },
    qrCodeUrl: text,
  },
  "everyone",
)
  .extend(orderable)
  .extend(communityOwned())
  .extend(removable)
  .extend(timestamps);

export type SurveyInstance = DocumentOf<typeof surveyInstanceSchema>;
