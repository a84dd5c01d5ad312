import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import removable from "korvessa-schema/types/removable";
import timestamps from "korvessa-schema/types/timestamps";

/** What one person has answered to one instance of a survey. */
export const surveyAnswerSchema = schema(
  {
    surveyId: Id,
    surveyInstanceId: Id,
    personId: Id,
    /** By the question's name, in the shape that the question's type asks for. */
    answersByAttributeKey: { type: Object, blackbox: true },
  },
  "owner",
)
  .extend(communityOwned())
  .extend(removable)
  .extend(timestamps);

export type SurveyAnswer = DocumentOf<typeof surveyAnswerSchema>;
