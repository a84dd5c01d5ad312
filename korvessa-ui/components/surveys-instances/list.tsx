/*
 * Lists the polls of one entity, each as a card or, while it is being edited, as a form in the
 * card's place. The hook supplies the polls, and editedIds holds which of them are open; a card
 * adds its id, and cancelling the form takes it out. If a poll vanishes while its form is open, an
 * effect removes its id and tells the user.
 */
import { SurveyInstanceCard } from "korvessa-ui/components/shared/cards/survey-instance-card";
import type { SurveyInstanceCardProps } from "korvessa-ui/components/shared/cards/survey-instance-card";
import { Delayed } from "korvessa-ui/components/shared/delayed";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { SurveyForm } from "korvessa-ui/components/surveys/form";
import { withStyleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { useSurveysInstances } from "korvessa-ui/hooks/use-surveys-instances";
import { showFailed } from "korvessa-ui/notifications/notices";
import { SURVEY_TYPES } from "korvessa-utilities/constants/surveys";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { sortBy } from "korvessa-vendor/lodash";
import { useEffect, useState } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

const { POLL } = SURVEY_TYPES;

/**
 * Stands outside the component, so the hook gets the same object at every drawing.
 */
const FIELDS = {
  _id: 1,
  type: 1,
  communityId: 1,
  surveyId: 1,
  summary: 1,
  hiddenAnswers: 1,
  entityId: 1,
  entityCollectionName: 1,
  answersCount: 1,
  position: 1,
  onlySpeakersCanViewResults: 1,
  hideFromAttendeesUntilSessionStart: 1,
  isClosed: 1,
} as const;

type Props = Pick<SurveyInstanceCardProps, "disableEdit" | "onEditClick"> &
  Readonly<{
    communityId: string;
    entityId: string;
    entityCollectionName: string;
    styleName: StyleName;
    AsSurveyInstanceCard?: ComponentType<SurveyInstanceCardProps> | undefined;
  }>;

/** All polls of a meeting, a booth or a page, for those who look after them. */
export const PollInstancesList = withStyleNameDefault(function PollInstancesList({
  AsSurveyInstanceCard = SurveyInstanceCard,
  disableEdit = false,
  ...props
}: Props) {
  // The rest of the props is kept whole, because it is also spread over each card and form.
  const { communityId, entityId, entityCollectionName, styleName } = props;
  // A list and not a single id, since several forms can be open at once.
  const [editedIds, setEditedIds] = useState<readonly string[]>([]);
  // Filters the latest list and not the one of this drawing, so closing two polls in quick
  // succession removes both.
  const close = (closedId: string): void => setEditedIds((ids) => ids.filter((id) => id !== closedId));
  const { surveyInstances: found, isLoading } = useSurveysInstances(
    { communityId, surveyType: POLL, entityId, entityCollectionName },
    { fields: FIELDS },
  );
  // Everything below works on this filtered list: with evaluations alone, the empty state is
  // shown.
  const surveyInstances = found.filter((instance) => !instance.isEvaluation());
  // An open poll that is no longer found. While loading, a missing poll proves nothing, and
  // without this check its form would be closed and reported as deleted. Only the first such id is
  // taken: if a and b are both gone, a is closed, the next drawing finds b, and the user gets two
  // notices.
  const goneId = isLoading
    ? undefined
    : editedIds.find((id) => !surveyInstances.some(({ _id }) => _id === id));
  // Runs when goneId changes, so one lost poll gives one notice. Closing it makes goneId undefined
  // or the next lost id. The effect stands above the early returns, so the notice also comes when
  // the deleted poll was the last one.
  useEffect(() => {
    if (goneId === undefined) return;
    close(goneId);
    showFailed("The poll that you were editing has been deleted.");
  }, [goneId]);
  if (isLoading) return <Delayed />;
  if (surveyInstances.length === 0)
    return (
      <EmptyState
        icon="fal fa-poll"
        title="No polls"
        text="Add a poll to get started"
        className={`m-transparent ${isAdmin ? "m-full-height" : "m-filled"}`}
        styleName={styleName}
      />
    );
  // The two kinds of entry have different keys, so a poll that turns from card to form is built
  // anew. An open form keeps its key when polls are added or change position, and with it what has
  // been typed.
  return (
    <div {...styleName("pollsList")}>
      {sortBy(surveyInstances, "position").map((surveyInstance) =>
        // What somebody has typed stays until they save it or give it up, also when they turn to another poll.
        editedIds.includes(surveyInstance._id) ? (
          <SurveyForm
            key={`edit-${surveyInstance._id}`}
            {...props}
            surveyType={POLL}
            surveyId={surveyInstance.surveyId}
            survey={surveyInstance.getSurvey()}
            surveyInstance={surveyInstance}
            cancelCallback={() => close(surveyInstance._id)}
          />
        ) : (
          <AsSurveyInstanceCard
            key={`show-${surveyInstance._id}`}
            {...props}
            disableEdit={disableEdit}
            surveyInstance={surveyInstance}
            surveyInstanceCount={surveyInstances.length}
            setEditSurveyInstanceId={(id) => setEditedIds((ids) => [...ids, id])}
          />
        ),
      )}
    </div>
  );
});
