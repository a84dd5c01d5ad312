import { Field } from "korvessa-ui/components/forms/field";
import type { AdapterProps } from "korvessa-ui/components/forms/formatted/adapter";
import type { AttributeFieldProps } from "korvessa-ui/components/shared/attributes/fields/field-props";
import type { ComponentType } from "korvessa-vendor/react";

/** An edit field that is one of the form kit's. It hears nothing of the attribute but what it can show. */
export const labeledField =
  <Control extends object>(component: ComponentType<AdapterProps<Control>>) =>
  ({ name, label, className, field, helpText, validate }: AttributeFieldProps) => (
    <Field {...{ name, component, label, className, field, helpText, validate }} />
  );
