/*
 * Shows the open polls about one entity, or a sample poll in a preview that has no resource. A
 * tracker drops the closed and hidden instances, then those held by a running answer are merged
 * back in and the whole is sorted. Only ids go down to `SurveysInstances`, along with
 * `onAnswering`, through which an instance can be held in the list and let go again.
 */
import Survey from "korvessa-collections/models/survey";
import SurveyInstance from "korvessa-collections/models/survey-instance";
import { now } from "korvessa-platform/reactivity/now";
import { Delayed } from "korvessa-ui/components/shared/delayed";
import { SurveyInstanceComponent, SurveysInstances } from "korvessa-ui/components/surveys/survey-instance";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withIsPreview } from "korvessa-ui/composers/with-is-preview";
import { useSurveysInstances } from "korvessa-ui/hooks/use-surveys-instances";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { SAMPLE_SURVEY_INSTANCE } from "korvessa-utilities/constants/preview-samples";
import { sortBy, uniqBy, without } from "korvessa-vendor/lodash";
import { useCallback, useState } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

type Props = Readonly<{
  communityId?: string | null | undefined;
  /** What the polls are about: a meeting, a booth or a page. */
  entityId?: string | undefined;
  entityCollectionName?: string | undefined;
  personId?: string | null | undefined;
  styleName?: StyleName | undefined;
  tagName?: string | undefined;
  isPreview?: boolean | undefined;
  resourceId?: string | null | undefined;
  emptyStateComponent?: ComponentType | undefined;
}>;

const FIELDS = {
  _id: 1,
  communityId: 1,
  type: 1,
  entityId: 1,
  entityCollectionName: 1,
  hideFromAttendeesUntilSessionStart: 1,
  position: 1,
  isClosed: 1,
} as const;

/** The polls whose answer is being written. Their text must not go with them when they are closed or deleted. */
function useAnswered() {
  const [answered, setAnswered] = useState<readonly SurveyInstance[]>([]);
  // Returns the function that lets the instance go. Release compares by identity, so it must be
  // the same object that was held. Both updates start from the latest list, so several polls can
  // be held at once, and the empty dependency list keeps `hold` the same function across renders.
  const hold = useCallback((instance: SurveyInstance) => {
    setAnswered((before) => [...before, instance]);
    return () => setAnswered((before) => without(before, instance));
  }, []);
  return [answered, hold] as const;
}

/** The open polls about something, each to be answered in its place. */
export const Surveys = withIsPreview(function Surveys({
  communityId,
  entityId,
  entityCollectionName,
  isPreview = false,
  resourceId,
  emptyStateComponent: Empty,
  ...place
}: Props) {
  const { surveyInstances, isLoading } = useSurveysInstances(
    { communityId, entityId, entityCollectionName, shouldFetchAttributeData: false, isClosed: false },
    { fields: FIELDS },
  );
  const open = useTracker(() => {
    // A session's evaluation is here before its session begins, and shows itself then.
    now();
    return surveyInstances.filter((instance) => !instance.isClosed && !instance.isHiddenFrom(place.personId));
  }, [surveyInstances, place.personId]);
  const [answered, onAnswering] = useAnswered();
  // Stands below the hooks because React needs them to run in the same order in every render.
  if (isPreview && !resourceId)
    return (
      <SurveyInstanceComponent
        {...place}
        surveyInstance={new SurveyInstance(SAMPLE_SURVEY_INSTANCE)}
        survey={new Survey({ _id: SAMPLE_SURVEY_INSTANCE.surveyId })}
      />
    );
  if (isLoading)
    return (
      <div className="is-coming">
        <Delayed />
      </div>
    );
  const isRated = (instance: SurveyInstance): boolean => instance.isEvaluation();
  // The first of two equal ids wins, so an open instance goes before its held copy. False sorts
  // before true, which puts evaluations last: an evaluation at position 1 and polls at 2 and 3
  // come out as 2, 3, 1. A held poll that has closed keeps its place through its own position.
  const shown = sortBy(uniqBy([...open, ...answered], "_id"), [isRated, "position"]);
  if (shown.length === 0) return Empty ? <Empty /> : null;
  return (
    <SurveysInstances
      {...place}
      {...{ communityId, onAnswering }}
      surveysInstancesIds={shown.map(({ _id }) => _id)}
    />
  );
});

export default Surveys;
