/*
 * Reads a poll and its questions from the collections and draws the results of each question at
 * full size, or a notice for those who may not see them. A tracker gathers the records, the right
 * to see them and the state of the subscription together, so a change in what it reads redraws the
 * whole. The order of the early returns counts: waiting is ruled out before anybody is refused.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { SurveyInstanceQuestionResults } from "korvessa-ui/components/shared/cards/survey-instance-question-results";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import type { ListOptions } from "korvessa-ui/components/shared/surveys/answer-list";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

const { MEETINGS, SURVEYS, SURVEYS_INSTANCES } = COLLECTIONS_NAMES;

/**
 * Stands outside the component, so each drawing passes on the same object.
 */
const CHART = {
  pieRadius: "200",
  height: "400",
  doughnutRadius: "78%",
  plotSpacePercent: "10",
  width: "100%",
} as const;

const WORD_CLOUD = { minSize: [600, 400] } as const;

type Props = Readonly<{
  /**
   * Without it no questions are looked up, and somebody who may see the results gets an empty
   * section.
   */
  surveyId?: string | undefined;
  surveyInstanceId: string;
  styleName: StyleName;
  listOptions?: ListOptions | undefined;
}>;

/** All results of a poll, large enough for a screen on a stage. Who may not see them is told so. */
export function SurveyInstanceResults({ surveyId, surveyInstanceId, styleName, listOptions = {} }: Props) {
  const { personId, user } = useCurrentUser();
  const { questions, surveyInstance, canSeeResults, isLoading } = useTracker(() => {
    const instance = getCollection(SURVEYS_INSTANCES).findOne(surveyInstanceId);
    // Its speakers may see more than others: that stands in the meeting.
    const isAtMeeting = instance?.entityCollectionName === MEETINGS;
    // Only a poll at a meeting subscribes; for any other isLoading is simply false.
    return {
      isLoading: isAtMeeting && subscribe("meetings/meetings#byId", { id: instance.entityId }).isLoading(),
      questions: (surveyId && getCollection(SURVEYS).findOne(surveyId)?.getAttributes()) || [],
      surveyInstance: instance,
      canSeeResults: instance?.canSeeResults(personId),
    };
  }, [surveyId, surveyInstanceId, personId]);
  // While the meeting loads, a speaker may not yet be known as one, so nothing is shown rather
  // than a refusal that might be taken back. Whoever already has the right does not wait.
  if (!surveyInstance || (isLoading && !canSeeResults)) return null;
  if (!canSeeResults)
    return (
      <EmptyState
        icon="fal fa-poll"
        title="These results are not for everybody"
        text={user ? "Only the speakers see them." : "Sign in to see them."}
      />
    );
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
