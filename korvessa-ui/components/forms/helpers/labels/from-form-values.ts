import type { LabelFormValue } from "korvessa-ui/components/forms/helpers/labels/to-form-values";

type Held = LabelFormValue | readonly (LabelFormValue | null | undefined)[] | null | undefined;

/** What a form holds of labels: one or a list for each label set. */
export type LabelFormValues = Readonly<Record<string, Held>>;

/** A label that was made or changed in a form; a new one has no id yet. */
export type LabelChange = Readonly<{
  _id: string | undefined;
  labelSetId: string;
  label: string;
  color: string | null | undefined;
}>;

const entriesIn = (held: Held): LabelFormValue[] => [held].flat().flatMap((entry) => entry ?? []);

/** The ids of the stored labels that the form holds as they are. */
export const existingLabelIds = (values: LabelFormValues | readonly Held[]): string[] =>
  Object.values(values)
    .flatMap(entriesIn)
    .flatMap(({ key, isUpdated }) => (isUpdated ? [] : key || []));

/** The labels that were made or changed in the form. */
export const updatedLabels = (values: LabelFormValues): LabelChange[] =>
  Object.entries(values).flatMap(([labelSetId, held]) =>
    entriesIn(held).flatMap(({ key, value, color, isUpdated }) =>
      isUpdated && value ? { _id: key, labelSetId, label: value, color } : [],
    ),
  );

export default { existingLabelIds, updatedLabels };
