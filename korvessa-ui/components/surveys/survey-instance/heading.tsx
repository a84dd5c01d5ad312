import type Survey from "korvessa-collections/models/survey";
import { textOf } from "korvessa-utilities/common/operation";
import { SURVEY_DEFAULT_TYPE, SURVEY_TYPES, SURVEY_TYPES_NAMES } from "korvessa-utilities/constants/surveys";

/** What members call it: its own name is for those who have made it. */
export const typeNameOf = ({ type = SURVEY_DEFAULT_TYPE }: Pick<Survey, "type">): string =>
  textOf(SURVEY_TYPES_NAMES, type) ?? SURVEY_TYPES_NAMES[SURVEY_DEFAULT_TYPE];

type Props = Readonly<{
  survey: Survey;
  /** Nothing below says what is asked. */
  isAlone?: boolean | undefined;
}>;

/** What is asked. Of several questions each has its own heading, as soon as they can be answered. */
export function SurveyHeading({ survey, isAlone = false }: Props) {
  if (isAlone && survey.type === SURVEY_TYPES.EVALUATION)
    return (
      <p className="survey_question" role="heading" aria-level={3}>
        {typeNameOf(survey)}
      </p>
    );
  const questions = survey.getAttributes();
  return (
    <div className="survey_heading">
      <span className="survey_type">{typeNameOf(survey)}</span>
      {(isAlone || questions.length === 1) &&
        questions.map(({ _id, label }) => (
          <p key={_id} className="survey_question" role="heading" aria-level={3}>
            {label}
          </p>
        ))}
    </div>
  );
}
