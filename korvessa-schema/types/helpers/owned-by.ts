import { Id, type OneField, Schema } from "korvessa-platform/schema/schema";

/** Makes the factory of a field that says to whom a document belongs. */
export const ownedBy =
  <const Name extends string>(fieldName: Name) =>
  <const Optional extends boolean = false>(optional?: Optional): Schema<OneField<Name, string, Optional>> =>
    new Schema({ [fieldName]: { ...Id, optional: optional ?? false } });
