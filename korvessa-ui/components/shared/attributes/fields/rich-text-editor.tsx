/*
 * Connects a form field to the rich text editor, passing the widget's configuration along for the
 * styles.
 */
import { Field } from "korvessa-ui/components/forms/field";
import type { AttributeFieldProps } from "korvessa-ui/components/shared/attributes/fields/field-props";
import RichTextWithGlobalStyles from "korvessa-ui/containers/shared/editors/rich-text-with-global-styles";

/** Rich text, in the styles in which it will be read. */
const RichTextEditor = ({ field, widgetConfig, ...rest }: AttributeFieldProps) => {
  // Only these properties go on, beside `widgetConfig`. The two settings in `field` below come
  // after the spread, so they win over the caller's.
  const { name, label, className, helpText, validate } = rest;
  return (
    <Field
      {...{ name, label, className, helpText, validate, widgetConfig }}
      component={RichTextWithGlobalStyles}
      field={{ ...field, collapsable: true, enableImageControl: false }}
    />
  );
};

export default RichTextEditor;
