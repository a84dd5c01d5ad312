/*
 * Leads a person through a poll: invitation, form, results. The view that was chosen is kept as
 * state, while the one that is drawn also depends on whether there are results to see. A sent
 * answer is held here as `sent` and mixed into the results until the stored answer changes; if the
 * server refuses it, the form comes back with the values and a warning. A vote that still waits on
 * the device from before the page was loaded takes the same path. The form, the invitation and the
 * results change the view through the shared `ways`.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { isFields } from "korvessa-platform/ejson";
import type Survey from "korvessa-collections/models/survey";
import type SurveyAnswer from "korvessa-collections/models/survey-answer";
import { textsIn } from "korvessa-collections/collections/surveys/helpers/texts";
import { show } from "korvessa-ui/actions/flashes";
import { Answered } from "korvessa-ui/components/surveys/survey-instance/answered";
import AnsweringForm from "korvessa-ui/components/surveys/survey-instance/answering-form";
import type { AnswerValues } from "korvessa-ui/components/surveys/survey-instance/answering-form";
import { Invitation } from "korvessa-ui/components/surveys/survey-instance/invitation";
import {
  findWaitingVote,
  isOnItsWay,
  withSentVote,
} from "korvessa-ui/components/surveys/survey-instance/sent-vote";
import type { SentVote } from "korvessa-ui/components/surveys/survey-instance/sent-vote";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { AppDispatch } from "korvessa-ui/store-state";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { SURVEY_RESULT_TYPES } from "korvessa-utilities/constants/surveys";
import { mapValues } from "korvessa-vendor/lodash";
import { createElement, useEffect, useEffectEvent, useState } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

const { PEOPLE_PROFILES, PERMISSIONS, SURVEYS_ANSWERS } = COLLECTIONS_NAMES;

/** "voting" gives an answer, "editing" replaces the last one. */
type View = "invitation" | "voting" | "editing" | "results" | "collapsed";

export type SurveyInstanceProps = Readonly<{
  surveyInstance: RecordIn<"surveys-instances">;
  /** Of a sample, which is not stored, and of a poll that may be deleted meanwhile. */
  survey?: Survey | undefined;
  personId?: string | null | undefined;
  styleName?: StyleName | undefined;
  tagName?: string | undefined;
  /** Is told while somebody answers. What it returns is called when they are done. */
  onAnswering?: ((surveyInstance: RecordIn<"surveys-instances">) => () => void) | undefined;
}>;

/** An answer as the form holds it: of what was written only the text, not who agrees with it. */
const toValues = ({ answersByAttributeKey }: SurveyAnswer): AnswerValues => ({
  answersByAttributeKey: mapValues(answersByAttributeKey, (answer) =>
    isFields(answer) ? { text: textsIn(answer)[0] } : answer,
  ),
});

/** The poll's question, whether the person may answer it, and their last answer. */
const useOwnAnswer = (
  surveyInstance: SurveyInstanceProps["surveyInstance"],
  sample: Survey | undefined,
  personId: string | undefined,
) =>
  useTracker(() => {
    const { _id: surveyInstanceId, communityId } = surveyInstance;
    // Serves both the profile and the answer. Somebody without a profile in this community is no
    // member, and then neither the permission nor an answer is looked up.
    const own = { personId, communityId };
    const profile = personId ? getCollection(PEOPLE_PROFILES).findOne(own) : undefined;
    const isMember = profile !== undefined;
    // One person may have several answers to a poll, so sorting by `createdAt` downwards picks the
    // latest. Voting takes a profile, an open poll and the permission, all three.
    return {
      survey: sample ?? surveyInstance.getSurvey(),
      isMember,
      readsRatings: surveyInstance.isEvaluation() && surveyInstance.canSeeResults(personId),
      isAllowedToVote:
        isMember &&
        !surveyInstance.isClosed &&
        getCollection(PERMISSIONS).can({
          communityId,
          source: profile,
          action: CRUD.CREATE,
          target: TARGET_ROLES.POLL_ANSWER,
          options: { group: GROUPS.POLLS },
        }),
      answer: isMember
        ? getCollection(SURVEYS_ANSWERS).findOne({ ...own, surveyInstanceId }, { sort: { createdAt: -1 } })
        : undefined,
    };
  }, [surveyInstance, sample, personId]);

/** Whether the reader finds a list of what others have written. */
const listsAnswers = (
  surveyInstance: SurveyInstanceProps["surveyInstance"],
  survey: Survey | undefined,
  personId: string | undefined,
): boolean =>
  surveyInstance.canSeeResults(personId) &&
  (survey?.getAttributes() ?? []).some(
    ({ name = "", resultType }) =>
      resultType === SURVEY_RESULT_TYPES.LIST &&
      surveyInstance.writtenAnswers(name).some(({ isHidden }) => !isHidden),
  );

/** A poll where it is asked: first the invitation, then the question, then what everybody has answered. */
export function SurveyInstanceComponent({
  surveyInstance,
  survey: sample,
  personId: givenPersonId,
  styleName = styleNameDefault,
  tagName = "div",
  onAnswering,
}: SurveyInstanceProps) {
  const dispatch = useDispatch<AppDispatch>();
  // `null` and `undefined` both mean that nobody is signed in; below there is just `undefined`.
  const personId = givenPersonId ?? undefined;
  const { survey, answer, isMember, readsRatings, isAllowedToVote } = useOwnAnswer(
    surveyInstance,
    sample,
    personId,
  );
  // Decided once, when the poll is first drawn. If it closes later, an open form stays open and
  // says so itself.
  const [chosenView, setView] = useState<View>(
    !isMember || surveyInstance.isClosed ? "results" : "invitation",
  );
  const [sent, setSent] = useState<SentVote>();
  // Compares the answer from before sending with the present one. For a first vote both are
  // `undefined`, so it is on its way; as soon as a stored answer appears they differ and the wait
  // is over.
  const isSending = sent !== undefined && isOnItsWay(sent, answer);
  // Until the real id is known, "sent" stands in for it, so that the parts below treat the person
  // as somebody who has answered.
  const surveyAnswerId = answer?._id ?? (isSending ? "sent" : undefined);
  // Nobody is invited again whose answer arrives after the poll. Where others have asked something, that comes first.
  const hasResults =
    surveyAnswerId !== undefined || readsRatings || listsAnswers(surveyInstance, survey, personId);
  // Derived and not stored: if the results vanish again, the invitation returns by itself.
  const view = chosenView === "invitation" && hasResults ? "results" : chosenView;
  // A vote that has arrived has to be dropped. If the stored answer were deleted later, `before`
  // and the present answer would match again, and the old vote would be counted once more.
  useEffect(() => {
    if (!isSending) setSent(undefined);
  }, [isSending]);
  // What the server did not take. It comes before the stored answer as the form's initial values.
  const [refused, setRefused] = useState<AnswerValues>();
  const isEditing = view === "editing";
  const isAnswering = view === "voting" || isEditing;
  const { _id: surveyInstanceId } = surveyInstance;
  // As an effect event it sees the present `answer` without being run again whenever that changes;
  // the search starts once for each poll.
  const showWaiting = useEffectEvent(async () => {
    const waiting = await findWaitingVote(surveyInstanceId, () => setSent(undefined));
    if (waiting) setSent({ ...waiting, before: answer });
  });
  useEffect(() => void showWaiting(), [surveyInstanceId]);
  const hold = useEffectEvent(() => onAnswering?.(surveyInstance));
  // Holds while the form is open or a vote is on its way. What `onAnswering` returned is called as
  // the cleanup, also when the poll leaves the page.
  useEffect(
    // One that is on its way may come back.
    () => (isAnswering || isSending ? hold() : undefined),
    [isAnswering, isSending, surveyInstanceId],
  );
  // Stands below all hooks, since React needs the same ones at each drawing, also when the survey
  // is missing.
  if (!survey) return null;

  // Clears the refused values, so that a form opened by hand later does not start with them.
  const go = (next: View) => (): void => {
    setRefused(undefined);
    setView(next);
  };
  // `goToVote` leads to the invitation and `goToVoting` to the form.
  const ways = {
    goToVote: go("invitation"),
    goToVoting: go("voting"),
    goToEditing: go("editing"),
    goToResults: go("results"),
    goToCollapsed: go("collapsed"),
  };
  const follow = async (values: AnswerValues, sending: Promise<unknown>): Promise<void> => {
    // Runs before the first `await`, thus still within the form's `onSend`: the vote is known when
    // the view moves on to the results.
    setSent({ values, before: answer, isReplacing: isEditing });
    try {
      await sending;
    } catch (error) {
      // It was not counted: they get back what they have given, and learn why.
      setSent(undefined);
      // `view` is the one from the time of sending, "voting" or "editing", although the page has
      // moved on since. `go` would not do here, as it clears the refused values.
      setView(view);
      setRefused(values);
      dispatch(
        show(textOf(error, "reason") || "Your answer was not counted, please try again.", FLASH_WARNING),
      );
    }
  };
  // While a vote is on its way its values come first, so that "Change your entry" opens with the
  // newest words and not with the stored ones.
  const given = isSending ? sent.values : answer && toValues(answer);
  const own = { survey, surveyInstance, personId, styleName, surveyAnswerId };
  // The form's key and name contain the view, which keeps the fields and the draft of a new answer
  // apart from those of a change. The results get an instance with the sent vote counted in; the
  // stored instance is passed on unchanged otherwise.
  return createElement(
    tagName,
    { className: "survey", "data-cy": "survey-instance" },
    view === "invitation" ? (
      <Invitation {...own} {...ways} />
    ) : isAnswering ? (
      <AnsweringForm
        key={view}
        {...own}
        {...ways}
        given={given}
        form={`surveyAnswer-${surveyInstanceId}-${view}`}
        initialValues={refused ?? (isEditing ? given : undefined)}
        shouldReplaceLastVote={isEditing}
        isAllowedToVote={isAllowedToVote}
        onSend={(values, sending) => void follow(values, sending)}
      />
    ) : (
      <Answered
        {...own}
        {...ways}
        surveyInstance={
          isSending && personId ? withSentVote(surveyInstance, survey, sent, personId) : surveyInstance
        }
        collapsed={view === "collapsed"}
      />
    ),
  );
}
