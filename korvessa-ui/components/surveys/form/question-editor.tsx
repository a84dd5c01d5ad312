/*
 * Draws the fields for the one question that is open in the poll form. The question's current type
 * decides which of them appear: multiple choice adds the options, the checkbox for several answers
 * and the chart type, and changes what the result select offers. The fields write to the form by
 * their names, and the parent passes the question back in, so a new type redraws the rest.
 */
import { Field } from "korvessa-ui/components/forms/field";
import { LabeledAdvancedSelect } from "korvessa-ui/components/forms/formatted/labeled/advanced-select";
import { LabeledCheckbox } from "korvessa-ui/components/forms/formatted/labeled/checkbox";
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import { OptionsEditor } from "korvessa-ui/components/surveys/form/options-editor";
import { isMultiChoice } from "korvessa-ui/components/surveys/form/values";
import {
  SURVEY_CHART_TYPE_OPTIONS,
  SURVEY_FREE_TEXT_RESULT_OPTIONS,
  SURVEY_MULTI_CHOICE_RESULT_OPTIONS,
  SURVEY_QUESTION_TYPE_OPTIONS,
} from "korvessa-utilities/constants/surveys";

/**
 * The fields do not get their values from here: the question is passed only so that its type can
 * be read.
 */
type Props = Readonly<{
  /** The question as it stands in the form. */
  editAttribute: unknown;
  /** Once somebody has answered, what they could choose from stays as it was. */
  disableMainFields: boolean;
}>;

export function QuestionEditor({ editAttribute, disableMainFields }: Props) {
  // Taken from the form and not from the stored record, so the fields follow a type that has been
  // chosen but not saved.
  const hasChoices = isMultiChoice(editAttribute);
  // The lock covers the type, the checkbox for several answers and the options. The wording of the
  // question, the chart and the way results are displayed can still be changed after people have
  // answered.
  return (
    <>
      <Field
        name="editAttribute.type"
        component={LabeledAdvancedSelect}
        className="inline m-outdent"
        label="Question Type"
        helpText={disableMainFields && "People have answered already: type and options stay as they are."}
        field={{
          options: SURVEY_QUESTION_TYPE_OPTIONS,
          placeholder: "Select...",
          disabled: disableMainFields,
        }}
      />
      {hasChoices && (
        <Field
          name="editAttribute.allowMultiple"
          component={LabeledCheckbox}
          className="inline"
          label="Allow multiple responses."
          disabled={disableMainFields}
          helpText="Check to allow multiple responses to this question. Otherwise, only a single response may be selected."
        />
      )}
      <Field name="editAttribute.label" component={LabeledText} className="inline" label="Question" />
      {hasChoices && (
        <>
          <Field
            name="editLabelsAttribute"
            component={OptionsEditor}
            className="m-inline"
            label="Options"
            disabled={disableMainFields}
          />
          <Field
            name="editAttribute.chartType"
            component={LabeledAdvancedSelect}
            className="inline"
            label="Poll chart type"
            field={{ options: SURVEY_CHART_TYPE_OPTIONS }}
          />
        </>
      )}
      <Field
        name="editAttribute.resultType"
        component={LabeledAdvancedSelect}
        className="inline"
        label="Display result as"
        field={{
          options: hasChoices ? SURVEY_MULTI_CHOICE_RESULT_OPTIONS : SURVEY_FREE_TEXT_RESULT_OPTIONS,
        }}
      />
    </>
  );
}
