/*
 * Connects a form field to the text editor and passes on the widget's configuration. Image
 * controls stay off whatever the caller's `field` says.
 */
import { Field } from "korvessa-ui/components/forms/field";
import type { AttributeFieldProps } from "korvessa-ui/components/shared/attributes/fields/field-props";
import { TextEditorWithGlobalStyles } from "korvessa-ui/containers/shared/editors/text-editor-with-global-styles";

/** Rich text in a plain editor, for short forms. */
export const TextEditor = ({ field, widgetConfig, ...rest }: AttributeFieldProps) => {
  // The rest of the attribute's properties stop here. Unlike image controls, a `collapsable` in
  // `field` reaches the editor as the caller set it.
  const { name, label, className, helpText, validate } = rest;
  return (
    <Field
      {...{ name, label, className, helpText, validate, widgetConfig }}
      component={TextEditorWithGlobalStyles}
      field={{ ...field, enableImageControl: false }}
    />
  );
};

export default TextEditor;
