/*
 * Draws the form in which somebody answers a survey, and hands what they send to its owner.
 * Opening it puts an unsent draft back into the fields. Sending forgets the draft, starts the
 * server call, passes the values and the call's promise to `onSend`, and moves on to the results
 * or the collapsed view without waiting. Success or refusal is therefore followed by the owner.
 * The fields come from a table by question type, and the evaluation of a session replaces their
 * own checks with one that looks at all answers together.
 */
import { textsIn } from "korvessa-collections/collections/surveys/helpers/texts";
import type Survey from "korvessa-collections/models/survey";
import { isFields } from "korvessa-platform/ejson";
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { SurveyHeading, typeNameOf } from "korvessa-ui/components/surveys/survey-instance/heading";
import { ANSWERING_METHOD } from "korvessa-ui/components/surveys/survey-instance/sent-vote";
import { SURVEY_FIELDS_BY_TYPE } from "korvessa-ui/components/surveys/survey-instance/survey-fields";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { forgetDraft, KeepDraft, readDraft } from "korvessa-ui/composers/with-redux-form/keep-draft";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useFocusInPlace } from "korvessa-ui/hooks/use-focus-return";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { scrollToStart } from "korvessa-utilities/common/scroll-to-error";
import { ATTRIBUTE_TYPE_RATING } from "korvessa-utilities/constants/attribute-types";
import { noop } from "korvessa-vendor/lodash";
import { useEffect } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";
import type { MouseEvent } from "korvessa-vendor/react";

/**
 * Keyed by the `name` of the question. What was written is an object, as in `{ ask: { text: "Who
 * pays?" } }`, so whoever reads an answer has to tell such objects from plain values.
 */
export type AnswerValues = Readonly<{ answersByAttributeKey: Readonly<Record<string, unknown>> }>;

type Props = Readonly<{
  survey: Survey;
  surveyInstance: RecordIn<"surveys-instances">;
  /** What they have answered before, if they have. */
  surveyAnswerId: string | undefined;
  /**
   * The last answer, stored or still on its way. It serves here to find votes for the present
   * words; the fields are filled from the form's initial values and the draft.
   */
  given: AnswerValues | undefined;
  personId: string | undefined;
  styleName: StyleName;
  /**
   * Leads back to the invitation, not to this form; the owner shows the results in its place if
   * there are some.
   */
  goToVote: () => void;
  goToResults: () => void;
  goToCollapsed: () => void;
  shouldReplaceLastVote: boolean;
  isAllowedToVote: boolean;
  /** Hears what is sent, and what becomes of it: the form itself has gone by then. */
  onSend: (values: AnswerValues, sending: Promise<unknown>) => void;
}>;

/**
 * Spaces do not count: `{ text: "  " }` is trimmed to nothing and is not given, while `{ text:
 * "Short" }` is. A value without fields counts if it is truthy.
 */
const isGiven = (answer: unknown): boolean =>
  Boolean(isFields(answer) ? textOf(answer, "text")?.trim() : answer);

/** Who rates a session need not say something to everything. */
const isSomethingGiven = (_value: unknown, all: object): string | undefined =>
  Object.values(Object(memberOf(all, "answersByAttributeKey"))).some(isGiven)
    ? undefined
    : "Give a rating, or write something";

/** Takes an answer. Nobody waits for the server: the results are there at once. */
function AnsweringForm({
  survey,
  surveyInstance,
  surveyAnswerId,
  given,
  personId,
  styleName,
  goToVote,
  goToResults,
  goToCollapsed,
  shouldReplaceLastVote,
  isAllowedToVote,
  onSend,
  form,
  change,
  handleSubmit,
}: Props & FormProps<AnswerValues>) {
  const { call } = useMethod(ANSWERING_METHOD, { tellsRefusal: true });
  const formRef = useFocusInPlace<HTMLFormElement>();
  // Replaces the whole set of answers with the draft, if one was kept; without one the initial
  // values stay.
  useEffect(() => {
    const { answersByAttributeKey } = readDraft(form);
    if (answersByAttributeKey) change("answersByAttributeKey", answersByAttributeKey);
  }, [form, change]);
  useEffect(() => {
    // A long form is opened and sent from below. What it asks, and the word that the answer has arrived, stand above.
    const frame = formRef.current?.parentElement;
    if (frame) scrollToStart(frame);
    // The frame was taken when the form opened, since the ref no longer leads to it once the form
    // has gone. `isConnected` covers the case that the whole survey has left the page before the
    // timer fires.
    return () => {
      // What takes its place is drawn by then.
      setTimeout(() => frame?.isConnected && scrollToStart(frame));
    };
  }, [formRef]);
  const { _id: surveyInstanceId, communityId } = surveyInstance;
  const questions = survey.getAttributes();
  const canSeeResults = surveyInstance.canSeeResults(personId);
  const goBack = (event: MouseEvent): void => {
    event.preventDefault();
    if (surveyAnswerId || (survey.isFreeTextPoll() && canSeeResults)) goToResults();
    else goToVote();
  };
  const send = (values: AnswerValues): void => {
    // A draft left behind would fill the fields at the next opening, over the values that the
    // owner gives.
    forgetDraft(form);
    // `onSend` runs before the view changes, so the owner knows the sent values when the results
    // are drawn. `findWaitingVote` reads these terms by name from the queue of waiting calls:
    // whoever renames one has to do it there too.
    onSend(values, call({ ...values, surveyInstanceId, shouldReplaceLastVote }));
    if (canSeeResults) goToResults();
    else goToCollapsed();
  };
  // Of several entries the last one is changed, and its author may have voted for it too.
  const hasVotes = questions.some(({ name = "" }) => {
    // An entry counts if it is by this person, has the words that they are about to change, and
    // somebody else has voted for it. With `["someone"]` as voters the warning is due, with their
    // own id alone it is not.
    const [present] = textsIn(given?.answersByAttributeKey[name]);
    return surveyInstance
      .writtenAnswers(name)
      .some(
        ({ text, personId: authorId, peopleIdsUpVoted }) =>
          authorId === personId && text === present && peopleIdsUpVoted.some((id) => id !== personId),
      );
  });
  const isOneRating = questions.length === 1 && questions[0]?.type === ATTRIBUTE_TYPE_RATING;
  return (
    <form
      ref={formRef}
      tabIndex={-1}
      aria-label={questions.length === 1 ? questions[0]?.label : typeNameOf(survey)}
      noValidate
      onSubmit={handleSubmit(send)}
    >
      <KeepDraft name={form} />
      <SurveyHeading survey={survey} />
      {surveyInstance.isEvaluation() && (
        <p className="survey_readers">
          <FormattedMessage
            id="who.reads.session.ratings"
            defaultMessage="Only the speakers and moderators of this session and the organisers read your answers, without your name. You can leave questions out."
          />
        </p>
      )}
      {shouldReplaceLastVote && hasVotes && (
        <p className="survey_readers">
          <FormattedMessage
            id="votes.belong.to.words"
            defaultMessage="Others have voted for what you wrote. With other words it begins anew, without their votes."
          />
        </p>
      )}
      {questions.map((question, index) => {
        const { _id, name = "", type = "", label, labelSetId, allowMultiple } = question;
        // A type that the table lacks gets no field. In an evaluation the first question carries
        // the check of all answers, so that its message appears once. The others get `noop` and
        // not `undefined`, because text and choice fields would then fall back to requiring an
        // answer.
        const AnswerField = SURVEY_FIELDS_BY_TYPE[type];
        return (
          <div key={_id} {...styleName("surveyField")}>
            {questions.length > 1 && <p className="survey_question">{label}</p>}
            {AnswerField && (
              <AnswerField
                name={`answersByAttributeKey.${name}`}
                {...{ communityId, surveyInstance, question, labelSetId, allowMultiple, styleName }}
                {...(surveyInstance.isEvaluation() && { validate: index === 0 ? isSomethingGiven : noop })}
              />
            )}
          </div>
        );
      })}
      {surveyInstance.isClosed && (
        <p role="status">
          <FormattedMessage
            id="poll.closed.while.answering"
            defaultMessage="This poll has been closed: your answer can no longer be sent."
          />
        </p>
      )}
      <div {...styleName("surveyButtonContainer")}>
        <Button
          isAppButton
          {...styleName("buttonSubmit", isOneRating && "m-rate")}
          disabled={!isAllowedToVote}
          data-cy="button-submit-vote"
        >
          {survey.callToActionLabel || <FormattedMessage id="submit" defaultMessage="Submit" />}{" "}
          {!isAllowedToVote && <FormattedMessage id="not.allowed" defaultMessage=" (Not allowed)" />}
        </Button>
        <Button isAppButton type="button" className="button button--tertiary" onClick={goBack}>
          <FormattedMessage id="back" defaultMessage="Back" />
        </Button>
      </div>
    </form>
  );
}

/** Whoever leaves a page with an answer that they have not sent is not asked: they find it again. */
export default withReduxForm<AnswerValues>({ form: "surveyAnswer", disableWarnUnsavedForm: true })(
  AnsweringForm,
);
