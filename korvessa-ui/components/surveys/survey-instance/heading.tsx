import type Survey from "korvessa-collections/models/survey";
import { SURVEY_DEFAULT_TYPE, SURVEY_TYPES_NAMES } from "korvessa-utilities/constants/surveys";

/** What members call it: its own name is for those who have made it. */
export const typeNameOf = ({ type = SURVEY_DEFAULT_TYPE }: Pick<Survey, "type">): string =>
  SURVEY_TYPES_NAMES[SURVEY_DEFAULT_TYPE === type ? type : SURVEY_DEFAULT_TYPE];

type Props = Readonly<{ survey: Survey }>;

/** What is asked. Of several questions each has its own heading. */
export function SurveyHeading({ survey }: Props) {
  const questions = survey.getAttributes();
  const [first] = questions;
  return (
    <div className="survey_heading">
      <span className="survey_type">{typeNameOf(survey)}</span>
      {questions.length === 1 && (
        <p className="survey_question" role="heading" aria-level={3}>
          {first?.label}
        </p>
      )}
    </div>
  );
}
