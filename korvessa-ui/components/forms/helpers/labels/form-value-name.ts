import { ATTRIBUTE_TYPE_LABELS } from "korvessa-utilities/constants/attribute-types";

type Attribute = Readonly<{
  type?: string | null | undefined;
  name?: string | null | undefined;
  labelSetId?: string | null | undefined;
  formPrefix?: string | null | undefined;
}>;

/** Where a form keeps the value of an attribute: labels under their label set, anything else under its own name. */
const formValueName = ({ type, name, labelSetId, formPrefix }: Attribute): string =>
  (formPrefix ? `${formPrefix}.` : "") +
  (type === ATTRIBUTE_TYPE_LABELS ? `_labels.${labelSetId}` : (name ?? ""));

export default formValueName;
