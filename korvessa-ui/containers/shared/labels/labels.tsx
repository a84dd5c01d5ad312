/*
 * Puts a label select into the surrounding form and, beneath it, clickable lists of suggested and
 * popular labels. Wrappers bring in the community's id, the labels of the set and the present
 * choice before the inner component draws. A click on an offered label goes through `toggle`,
 * which writes the new choice with `change`; it then returns as `currentLabelsValue`. The lists
 * are shown just when `change` is given, since they could not alter the form without it.
 */
import { Field } from "korvessa-ui/components/forms/field";
import { LabelSelect } from "korvessa-ui/components/forms/fields/label-select/label-select";
import type { LabelSelectProps } from "korvessa-ui/components/forms/fields/label-select/label-select";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";
import { labelToFormValue } from "korvessa-ui/components/forms/helpers/labels/to-form-values";
import type { PickerOption } from "korvessa-ui/components/shared/advanced-response-picker/options";
import { toOptions } from "korvessa-ui/components/shared/advanced-response-picker/options";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { labelsByLabelSetId } from "korvessa-ui/containers/helpers/labels/by-label-set-id-data";
import labelSetData from "korvessa-ui/containers/shared/label-set-data";
import SuggestedLabels from "korvessa-ui/containers/shared/suggested-labels";
import type { StoreState } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import type { ReactNode } from "korvessa-vendor/react";

type LabelRecord = RecordIn<"labels">;

/**
 * Fits the select to what the form's field passes on. The children are the lists of offered
 * labels, which thus end up under the select and inside the same label.
 */
const Picker = adapter<LabelSelectProps>(({ label, input, disabled, className, children }) => (
  <Label {...label} disabled={disabled} className={className}>
    <LabelSelect {...input} />
    {children}
  </Label>
));

type LabelsEditorProps = Readonly<{
  /** Where the form keeps the labels of the set. */
  name: string;
  labelSetId?: string | undefined;
  label?: string | undefined;
  helpText?: ReactNode;
  className?: string | undefined;
  allowMultiple?: boolean | undefined;
  /** Members may add labels of their own. */
  isEnabledForCustomLabels?: boolean | undefined;
  hideColorSelection?: boolean | undefined;
  suggestedLabelsIds?: readonly string[] | undefined;
  /** Offers what the community suggests. */
  showSuggestedLabels?: boolean | undefined;
  /** Offers what most others have chosen. */
  showPopularLabels?: boolean | undefined;
  change?: ((field: string, value: unknown) => void) | undefined;
  validate?: ((value: unknown, all: object) => unknown) | undefined;
  field?: Partial<LabelSelectProps> | undefined;
}>;

/**
 * What the inner component sees: the editor's own props with the set's id now required, and the
 * data added by the wrappers.
 */
type Props = Omit<LabelsEditorProps, "labelSetId"> &
  Readonly<{
    labelSetId: string;
    currentLabelsValue: unknown;
    existingLabelsIds: readonly string[];
    popularLabels: readonly LabelRecord[];
    suggestedLabels: readonly LabelRecord[];
  }>;

/**
 * Sorts out undefined, null and plain texts, so that an empty field counts as no choice.
 */
const isOption = (value: unknown): value is PickerOption => typeof value === "object" && value !== null;

function LabelsOfSet({
  name,
  labelSetId,
  label,
  helpText,
  className,
  allowMultiple = false,
  isEnabledForCustomLabels = false,
  hideColorSelection,
  showSuggestedLabels = false,
  showPopularLabels = false,
  change,
  validate,
  field,
  currentLabelsValue,
  existingLabelsIds,
  popularLabels,
  suggestedLabels,
}: Props) {
  // Adds a label that is not chosen and removes one that is. With a and b chosen, a click on b
  // leaves [a]. A click on c gives [a, b, c] if several are allowed, else just [c].
  const toggle = (labelId: string): void => {
    // The form may hold one option, a list or nothing; wrapping and flattening turns each of these
    // into a list.
    const current = [currentLabelsValue].flat().filter(isOption);
    const others = toOptions(current).filter(({ key }) => key !== labelId);
    // The id is looked up among the offered labels alone, because the clicks come from there.
    const chosen = labelToFormValue(
      [...suggestedLabels, ...popularLabels].find(({ _id }) => _id === labelId),
    );
    // Equal lengths mean that nothing was taken out, so the label was not chosen before. If no
    // form value comes out for it, the present options are written back without an addition. What
    // is written is a list even where a single label is allowed.
    const isNew = others.length === current.length && chosen;
    change?.(name, isNew ? [...(allowMultiple ? others : []), chosen] : others);
  };
  // A list that is switched off becomes empty, and an empty one is drawn without its title.
  const offers = [
    { title: "Suggested", labels: showSuggestedLabels ? suggestedLabels : [] },
    { title: "Popular", labels: showPopularLabels ? popularLabels : [] },
  ];
  // The settings after `...field` win over the caller's, so `field` can add options to the select
  // but cannot change its set or whether several labels are allowed.
  return (
    <Field
      name={name}
      component={Picker}
      label={label}
      helpText={helpText}
      className={className}
      validate={validate}
      field={{
        ...field,
        labelSetId,
        requireLabelSetId: true,
        allowMultiple,
        allowNewOption: isEnabledForCustomLabels,
        hideColorSelection,
      }}
    >
      {offers.map(
        ({ title, labels }) =>
          change &&
          labels.length > 0 && (
            <SuggestedLabels
              key={title}
              title={title}
              labels={labels}
              existingLabelsIds={existingLabelsIds}
              onClickItem={toggle}
            />
          ),
      )}
    </Field>
  );
}

/**
 * The community's id has to come first, as `labelSetData` needs it to find the popular labels.
 */
const WithLabels = compose(
  withReduxConnect(({ auth }: StoreState) => ({ communityId: auth.get("communityId") ?? "" })),
  labelsByLabelSetId()(),
  labelSetData(),
)(LabelsOfSet);

/** Edits the labels of one set as a field of the form around it. */
const Labels = ({ labelSetId = "", ...rest }: LabelsEditorProps) => (
  <WithLabels {...rest} labelSetId={labelSetId} />
);

export default Labels;
