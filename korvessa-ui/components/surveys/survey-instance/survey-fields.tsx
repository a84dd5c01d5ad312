/*
 * Maps the type of a question to the component that takes its answer. The answering form looks the
 * type up and passes the same props whatever it finds; the components pick what they need and
 * register with the form under `name`. Text and choice fields bring a check that demands an
 * answer, which a given `validate` replaces.
 */
import type Attribute from "korvessa-collections/models/profiles/attribute";
import { Field } from "korvessa-ui/components/forms/field";
import { LabeledTextArea } from "korvessa-ui/components/forms/formatted/labeled/text-area";
import { MultiChoice } from "korvessa-ui/components/forms/formatted/plain/multi-choice";
import { Rating } from "korvessa-ui/components/shared/attributes/fields/rating";
import { IN_ORDER } from "korvessa-ui/components/shared/cards/survey-instance-question-results";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { labelsByLabelSetId } from "korvessa-ui/containers/helpers/labels/by-label-set-id-data";
import {
  ATTRIBUTE_TYPE_LABELS,
  ATTRIBUTE_TYPE_RATING,
  ATTRIBUTE_TYPE_RICH_TEXT,
  ATTRIBUTE_TYPE_STRING,
} from "korvessa-utilities/constants/attribute-types";
import { requiredFieldValidation } from "korvessa-utilities/ui/forms/form";
import type { ComponentType } from "korvessa-vendor/react";
import { useIntl } from "korvessa-vendor/react-intl";

export type SurveyFieldProps = Readonly<{
  /** Where the form keeps the answer. */
  name: string;
  communityId: string;
  surveyInstance: RecordIn<"surveys-instances">;
  question: Attribute;
  labelSetId?: string | undefined;
  allowMultiple?: boolean | undefined;
  styleName: StyleName;
  /** Without it each question has to be answered. */
  validate?: ((value: unknown, all: object) => unknown) | undefined;
}>;

/**
 * The text goes one level below the question: with `answersByAttributeKey.ask` as `name` it is
 * kept at `answersByAttributeKey.ask.text`. Readers of the answer rely on that object. The label
 * is repeated as `aria-label`, because a placeholder alone does not name the question.
 */
function TextField({ name, question, validate = requiredFieldValidation }: SurveyFieldProps) {
  const { formatMessage } = useIntl();
  const placeholder = formatMessage({
    id: "enter.your.response.here",
    defaultMessage: "Enter your response here...",
  });
  return (
    <Field
      name={`${name}.text`}
      component={LabeledTextArea}
      className="inline"
      field={{ rows: 5, placeholder, "aria-label": question.label }}
      validate={validate}
    />
  );
}

/**
 * Both an untouched field (`undefined`) and an emptied choice (`[]`) are refused; returning
 * `undefined` means that the value is fine.
 */
const isChosen = (value: unknown): string | undefined =>
  Array.isArray(value) && value.length > 0 ? undefined : "Answer required";

type ChoiceProps = SurveyFieldProps & Readonly<{ labels?: readonly RecordIn<"labels">[] }>;

/**
 * The container supplies `labels`; as long as there are none the field has no options. An option's
 * `key` is the label's id and its `value` the label's name.
 */
const ChoiceField = labelsByLabelSetId()()(
  ({ name, labels = [], allowMultiple, styleName, validate = isChosen }: ChoiceProps) => (
    <Field
      name={name}
      component={MultiChoice}
      field={{
        options: labels.map(({ _id: key, name: value, color }) => ({ key, value, color })),
        allowMultiple,
        styleName,
      }}
      validate={validate}
    />
  ),
);

/** How each kind of question is answered. */
export const SURVEY_FIELDS_BY_TYPE: Readonly<Record<string, ComponentType<SurveyFieldProps>>> = {
  [ATTRIBUTE_TYPE_STRING]: TextField,
  [ATTRIBUTE_TYPE_RICH_TEXT]: TextField,
  [ATTRIBUTE_TYPE_RATING]: ({ name, validate }) => <Rating name={name} validate={validate} />,
  // The order is imported from the component that shows a question's results, so both sides refer
  // to the same constant.
  [ATTRIBUTE_TYPE_LABELS]: (props) => <ChoiceField {...props} sortBy={IN_ORDER} />,
};
