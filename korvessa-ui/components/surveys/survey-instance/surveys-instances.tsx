/*
 * Turns a list of poll ids into polls that load and draw independently. Each id gets its own
 * loader, which asks for that poll, reads it together with its survey, and shows a loading mark
 * until loading is over and there are questions. What was last read is kept in the loader's state,
 * so a poll that goes away turns into a closed one instead of vanishing.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { Loading } from "korvessa-ui/components/shared/loading";
import { SurveyInstanceComponent } from "korvessa-ui/components/surveys/survey-instance/survey-instance";
import type { SurveyInstanceProps } from "korvessa-ui/components/surveys/survey-instance/survey-instance";
import { useSurveysInstances } from "korvessa-ui/hooks/use-surveys-instances";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { StoreState } from "korvessa-ui/store-state";
import { textOf } from "korvessa-utilities/common/operation";
import { stringToObject } from "korvessa-utilities/common/url/query-string-helper";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { clone } from "korvessa-vendor/lodash";
import { useEffect, useRef, useState } from "korvessa-vendor/react";
import { useSelector } from "korvessa-vendor/react-redux";

type Place = Omit<SurveyInstanceProps, "surveyInstance">;
type ItemProps = Place & Readonly<{ surveyInstanceId: string; communityId?: string | null | undefined }>;

const FIELDS = { _id: 1, communityId: 1, surveyId: 1, answersCount: 1, isClosed: 1 } as const;

/** The poll to which the address leads, as a scanned code does. */
const selectNamed = ({ routing }: StoreState): string | undefined =>
  textOf(stringToObject(routing), "surveyInstanceId");

/** A poll with its questions. One that is deleted while it is shown stays as it was, but closed. */
function usePoll(surveyInstanceId: string, isLoading: boolean) {
  const found = useTracker(() => {
    const surveyInstance = getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES).findOne(surveyInstanceId);
    const survey = surveyInstance?.getSurvey();
    const questions = survey?.getAttributes() ?? [];
    // A survey without questions counts as not found, so the loading mark stays up instead of an
    // empty poll.
    if (!surveyInstance || !survey || questions.length === 0) return undefined;
    // The questions are fixed on a copy, so they can still be drawn after their documents are
    // gone, and the survey from the collection keeps its own method.
    return { surveyInstance, survey: Object.assign(clone(survey), { getAttributes: () => questions }) };
  }, [surveyInstanceId, isLoading]);
  const [known, setKnown] = useState(found);
  // Setting state while rendering makes React render again at once. The comparison ends that,
  // provided the tracker hands back the same object while nothing has changed.
  if (found && found !== known) setKnown(found);
  if (found || !known) return found;
  return { ...known, surveyInstance: Object.assign(clone(known.surveyInstance), { isClosed: true }) };
}

function SurveyInstanceLoader({ surveyInstanceId, ...place }: ItemProps) {
  const element = useRef<HTMLDivElement>(null);
  const { isLoading } = useSurveysInstances({ surveyInstanceId }, { fields: FIELDS });
  const poll = usePoll(surveyInstanceId, isLoading);
  const isReady = !isLoading && poll !== undefined;
  const isNamed = useSelector(selectNamed) === surveyInstanceId;
  // Runs again only when one of the two flags changes, so later updates of the poll don't pull
  // back a reader who has scrolled on.
  useEffect(() => {
    if (!isNamed || !isReady) return undefined;
    const timer = setTimeout(() => element.current?.scrollIntoView({ block: "center" }), 0);
    return () => clearTimeout(timer);
  }, [isNamed, isReady]);
  return (
    <div ref={element}>
      {isReady ? <SurveyInstanceComponent {...place} {...poll} key={surveyInstanceId} /> : <Loading />}
    </div>
  );
}

type Props = Omit<ItemProps, "surveyInstanceId"> & Readonly<{ surveysInstancesIds: readonly string[] }>;

/** Polls, each to be answered in its place. */
export const SurveysInstances = ({ surveysInstancesIds, ...place }: Props) => (
  <div className="surveys">
    {surveysInstancesIds.map((id) => (
      <SurveyInstanceLoader key={id} {...place} surveyInstanceId={id} />
    ))}
  </div>
);
