import { getCollection } from "korvessa-platform/collection/registry";
import { SurveyInstanceQuestionResults } from "korvessa-ui/components/shared/cards/survey-instance-question-results";
import type { ListOptions } from "korvessa-ui/components/shared/surveys/answer-list";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { SURVEYS, SURVEYS_INSTANCES } = COLLECTIONS_NAMES;

const CHART = {
  pieRadius: "200",
  height: "400",
  doughnutRadius: "78%",
  plotSpacePercent: "10",
  width: "100%",
} as const;

const WORD_CLOUD = { minSize: [600, 400] } as const;

type Props = Readonly<{
  surveyId?: string | undefined;
  surveyInstanceId: string;
  styleName: StyleName;
  listOptions?: ListOptions | undefined;
}>;

/** All results of a poll, large enough for a screen on a stage. Who may not see them sees nothing. */
export function SurveyInstanceResults({ surveyId, surveyInstanceId, styleName, listOptions = {} }: Props) {
  const { personId } = useCurrentUser();
  const { questions, surveyInstance } = useTracker(
    () => ({
      questions: (surveyId && getCollection(SURVEYS).findOne(surveyId)?.getAttributes()) || [],
      surveyInstance: getCollection(SURVEYS_INSTANCES).findOne(surveyInstanceId),
    }),
    [surveyId, surveyInstanceId],
  );
  if (!surveyInstance?.canSeeResults(personId)) return null;
  return (
    <section {...styleName("fullScreenResults")}>
      {questions.map((question) => (
        <SurveyInstanceQuestionResults
          key={question._id}
          {...{ surveyInstance, question }}
          listOptions={{ ...listOptions, hideRemoveOption: true }}
          chartOptions={CHART}
          wordCloudOptions={WORD_CLOUD}
        />
      ))}
    </section>
  );
}

export default SurveyInstanceResults;
