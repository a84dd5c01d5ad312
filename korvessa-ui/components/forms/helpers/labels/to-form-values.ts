import type { PickerOption } from "korvessa-ui/components/shared/advanced-response-picker/options";
import { groupBy, mapValues } from "korvessa-vendor/lodash";

type Label = Readonly<{
  _id: string;
  name?: string | undefined;
  color?: string | null | undefined;
  labelSetId?: string | undefined;
}>;

/** A label as forms hold it and pickers offer it. */
export type LabelFormValue = PickerOption;

export const labelToFormValue = (label: Label | null | undefined): LabelFormValue | null =>
  label ? { key: label._id, value: label.name, color: label.color } : null;

/** Labels as a form holds them: a list for each label set. */
const toFormValues = (labels: readonly Label[]): Record<string, LabelFormValue[]> =>
  mapValues(groupBy(labels, "labelSetId"), (ofSet) =>
    ofSet.flatMap((label) => labelToFormValue(label) ?? []),
  );

export default toFormValues;
