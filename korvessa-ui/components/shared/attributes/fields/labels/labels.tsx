/*
 * Hands a labels attribute to the labels editor, adding a help text where the caller gives none.
 */
import type { AttributeFieldProps } from "korvessa-ui/components/shared/attributes/fields/field-props";
import { LabelsHelpText } from "korvessa-ui/components/shared/attributes/fields/labels/help-text";
import LabelsEditor from "korvessa-ui/containers/shared/labels/labels";

/** Labels of one set. */
const Labels = ({ helpText, ...rest }: AttributeFieldProps) => {
  const { isAdmin = false, isEnabledForCustomLabels = false, attributeId } = rest;
  // An administrator without custom labels gets the link to the settings; with custom labels, or
  // for other users, no such help appears.
  const isFixed = isAdmin && !isEnabledForCustomLabels;
  return (
    <LabelsEditor
      {...rest}
      helpText={helpText || (isFixed ? <LabelsHelpText attributeId={attributeId} /> : undefined)}
    />
  );
};

export default Labels;
