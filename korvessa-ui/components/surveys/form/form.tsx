/*
 * Lets somebody write a new poll or change a stored one, and sends the result to the server or to
 * a caller's own submitAction. SurveyForm reads the current records in a tracker and turns them
 * into initial values, so a change by others reaches the open form as new initial values. The
 * wrapped view draws the fields, and on submit turns the values back with toUpsert, using the same
 * current survey. Only after a successful save does it report success and call cancelCallback.
 */
import { UNSAVED_QUESTION } from "korvessa-ui/hooks/use-unsaved-warning";
import { getCollection } from "korvessa-platform/collection/registry";
import type Survey from "korvessa-collections/models/survey";
import { show } from "korvessa-ui/actions/flashes";
import { Field } from "korvessa-ui/components/forms/field";
import { ButtonBar } from "korvessa-ui/components/forms/formatted/labeled/button-bar";
import { LabeledCheckbox } from "korvessa-ui/components/forms/formatted/labeled/checkbox";
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import { sayOvertaken } from "korvessa-ui/components/forms/overtaken";
import FormAlert from "korvessa-ui/components/shared/form-alert";
import { QuestionEditor } from "korvessa-ui/components/surveys/form/question-editor";
import {
  isMultiChoice,
  toSurveyValues,
  toUpsert,
  validateSurvey,
} from "korvessa-ui/components/surveys/form/values";
import type { SurveyPlace, SurveyValues } from "korvessa-ui/components/surveys/form/values";
import { typeNameOf } from "korvessa-ui/components/surveys/survey-instance/heading";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useFormValue } from "korvessa-ui/hooks/use-form-value";
import { useFocusReturn } from "korvessa-ui/hooks/use-focus-return";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { showDone } from "korvessa-ui/notifications/notices";
import type { AppDispatch } from "korvessa-ui/store-state";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { SURVEY_QUESTION_TYPES } from "korvessa-utilities/constants/surveys";
import { useEffect, useEffectEvent } from "korvessa-vendor/react";
import { useIntl } from "korvessa-vendor/react-intl";

/**
 * Derived from toUpsert, so a submitAction is checked against exactly what the form sends.
 */
type Upsert = ReturnType<typeof toUpsert>;

type Props = SurveyPlace &
  Readonly<{
    surveyType: string;
    /** Absent for a new one. */
    survey?: Survey | undefined;
    /**
     * Undefined and null differ: when it is left out, the survey's own unique instance is looked
     * up, while null says that there is none and is kept.
     */
    surveyInstance?: RecordIn<"surveys-instances"> | null | undefined;
    /** Ends the editing: the poll is saved, or they give up. */
    cancelCallback?: (() => void) | undefined;
    styleName?: StyleName | undefined;
    /** Saves the poll in another way than usual. */
    submitAction?: ((poll: Upsert, dispatch: AppDispatch) => Promise<unknown>) | undefined;
  }>;

/** The form has its answer by then: whoever closes it at once is not told that something was lost. */
const SOON = 10;

/** What the selects below offer, and the button says, follows the type as long as nobody has chosen otherwise. */
function useQuestionType({ change }: Pick<FormProps, "change">): unknown {
  const question = useFormValue("editAttribute");
  const type = textOf(question, "type");
  const button = useFormValue("editSurvey.callToActionLabel");
  // Reads the question and the button label as they are when it runs, without making them reasons
  // to run: otherwise each letter typed into the label would start it again.
  const follow = useEffectEvent((): void => {
    const { MULTI_CHOICE, FREE_TEXT } = SURVEY_QUESTION_TYPES;
    // Whatever is not multiple choice counts as free text. After a switch from multiple choice to
    // free text, "before" is MULTI_CHOICE: a button that still has its default label gets the free
    // text one, and a label that somebody wrote matches neither and stays.
    const [now, before] = isMultiChoice(question) ? [MULTI_CHOICE, FREE_TEXT] : [FREE_TEXT, MULTI_CHOICE];
    const offered: readonly (string | undefined)[] = now.resultTypes;
    // A result type that the new question type also offers is kept. Otherwise the first one on
    // offer replaces it, so that the select does not hold a value missing from its list.
    if (!offered.includes(textOf(question, "resultType"))) change("editAttribute.resultType", offered[0]);
    if (button === before.callToActionLabel) change("editSurvey.callToActionLabel", now.callToActionLabel);
  });
  // Runs after the first drawing and then when the type changes.
  useEffect(() => follow(), [type]);
  return question;
}

function SurveyFormView(props: Props & FormProps<SurveyValues>) {
  const { survey, surveyInstance, entityCollectionName, submitAction, cancelCallback } = props;
  const { handleSubmit, submitting, pristine, change, error, submitFailed, dispatch } = props;
  const { formatMessage } = useIntl();
  const { call: upsert } = useMethod("surveys/surveys#upsert");
  const editAttribute = useQuestionType({ change });
  const isNewMode = !survey;
  // The stored survey's collection goes before the one of the place where the form is drawn. If
  // neither names one, the poll is treated like one of a meeting, and a new poll offers the two
  // meeting checkboxes.
  const asksWhere = survey?.entityCollectionName ?? entityCollectionName;
  const isForMeeting = !asksWhere || asksWhere === COLLECTIONS_NAMES.MEETINGS;

  const save = async (values: SurveyValues): Promise<void> => {
    // The stored survey goes along because the values hold the options of the open question only;
    // those of the others are read from it.
    const poll = toUpsert(values, props, survey);
    try {
      // Both ways are awaited, so that a rejected promise from either lands in the catch below and
      // the success notice is not reached.
      await (submitAction ? submitAction(poll, dispatch) : upsert(poll));
    } catch (failure) {
      // The reason that the server gives is shown if there is one, otherwise the general sentence.
      dispatch(
        show(textOf(failure, "reason") || "The poll could not be saved, please try again.", FLASH_WARNING),
      );
      // The form keeps its values, and knows that they are not saved.
      throw failure;
    }
    showDone(`${typeNameOf(survey ?? {})} saved`);
    setTimeout(() => cancelCallback?.(), SOON);
  };
  // With nothing changed the form closes at once. Otherwise they have to confirm, and a refusal
  // leaves the form and its values as they are.
  const cancel = (): void => {
    if (pristine || window.confirm(UNSAVED_QUESTION)) cancelCallback?.();
  };
  return (
    <form className="survey-form" noValidate onSubmit={handleSubmit(save)} data-cy="survey-form">
      <FormAlert error={error} submitFailed={submitFailed} />
      <Field
        name="editSurvey.name"
        component={LabeledText}
        className="inline"
        label="Friendly Name"
        field={{ autoFocus: true }}
        helpText='The "Friendly Name" is for your reference, and will not be displayed to attendees.'
      />
      <QuestionEditor editAttribute={editAttribute} disableMainFields={(survey?.answersCount ?? 0) > 0} />
      <Field
        name="editSurvey.callToActionLabel"
        component={LabeledText}
        className="inline"
        label="Vote button label"
        helpText="The text that will be shown in the button to vote."
      />
      <Field
        name="editSurvey.callToActionRedirectButtonLabel"
        component={LabeledText}
        className="inline"
        label="Redirect button label"
        helpText="The text that will be shown in the button that redirects to poll section."
      />
      {(surveyInstance || isNewMode) && isForMeeting && (
        <>
          <Field
            name="editSurveyInstance.onlySpeakersCanViewResults"
            component={LabeledCheckbox}
            className="inline"
            label="Only speakers can view poll results"
          />
          <Field
            name="editSurveyInstance.hideFromAttendeesUntilSessionStart"
            component={LabeledCheckbox}
            className="inline"
            label="Hide poll until session starts"
          />
        </>
      )}
      <ButtonBar
        disabled={submitting}
        submitButtonLoading={submitting}
        canSave={!pristine}
        onCancel={cancel}
        cancelButtonLabel={formatMessage({ id: "cancel", defaultMessage: "Cancel" })}
        styleName={props.styleName}
      />
    </form>
  );
}

/** The rest is chosen, not written. */
const WRITTEN = ["editSurvey.name", "editAttribute.label"];

/**
 * The name here is a general one: SurveyForm passes a name for each poll, which keeps the values
 * of several open forms apart.
 */
const Form = withReduxForm<SurveyValues>({
  form: "survey",
  validate: validateSurvey,
  // Gives a message just for the two fields in WRITTEN; for the others it returns undefined.
  sayOvertaken: (theirs, field) => (WRITTEN.includes(field) ? sayOvertaken(theirs) : undefined),
})(SurveyFormView);

/** Makes a poll, or changes one. What others change in it meanwhile comes in, except where somebody types. */
export function SurveyForm(props: Props) {
  const { survey: edited, surveyInstance: place } = props;
  useFocusReturn();
  const { survey, surveyInstance, initialValues } = useTracker(() => {
    // Looks the survey up by its id inside the tracker, so that a later change to the record runs
    // this again. The record from the props serves if the collection does not have it, and a new
    // poll stays undefined.
    const survey = edited && (getCollection(COLLECTIONS_NAMES.SURVEYS).findOne(edited._id) ?? edited);
    const surveyInstance = place === undefined ? survey?.getUniqueInstanceOrNull() : place;
    // The current records stand after the props and so replace the possibly older ones of the same
    // names.
    return { survey, surveyInstance, initialValues: toSurveyValues({ ...props, survey, surveyInstance }) };
  });
  // A survey with the id "survey" gets the form "survey-survey" and a new one gets "survey-new",
  // so both can be open without sharing values. The surveyId falls back to the id of the record,
  // which makes toUpsert name the existing survey in what it sends.
  return (
    <Form
      {...props}
      survey={survey}
      surveyInstance={surveyInstance}
      surveyId={props.surveyId ?? survey?._id}
      form={`survey-${survey?._id ?? "new"}`}
      initialValues={initialValues}
    />
  );
}
