import { type DocumentOf, Schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "./scoped";

export type Scope = DocumentOf<typeof scopedSchema>;
export type Free = Record<string, unknown>;

/** A field for what a form's schema describes; without one any object passes. */
export const formField = (form?: Schema<object>) =>
  form ? { type: form } : { type: Object, blackbox: true };

/** The arguments of a method that creates a document: the document and the scope. */
export default function methodCreate<Doc extends object = Free>(
  formSchema?: Schema<Doc>,
): Schema<{ doc: Doc } & Scope> {
  return new Schema({ doc: formField(formSchema), ...scopedSchema.definition });
}
