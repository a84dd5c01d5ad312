import * as fields from "korvessa-ui/components/shared/attributes/fields";
import type { AttributeFieldProps } from "korvessa-ui/components/shared/attributes/fields/field-props";
import type { ComponentType } from "korvessa-vendor/react";

type AttributeField = ComponentType<AttributeFieldProps>;

export type CustomFields = Readonly<Record<string, AttributeField>>;

type Sought = Readonly<{
  /** Where the form keeps the value. */
  name: string;
  type: string;
  /** By such a name or a type; "default" for what no other field edits. */
  customFields?: CustomFields | undefined;
}>;

/** What edits an attribute: the field for its place in the form, else the one for its type. */
export function getField({ name, type, customFields = {} }: Sought): AttributeField | undefined {
  const known: ReadonlyMap<string, AttributeField> = new Map(Object.entries({ ...fields, ...customFields }));
  return known.get(name) ?? known.get(type) ?? known.get("default");
}
