import { Schema } from "korvessa-platform/schema/schema";
import identifiable from "./identifiable";
import { formField, type Free, type Scope } from "./method-create";
import { scopedSchema } from "./scoped";

/** The arguments of a method that updates a document: which one, the fields to change, and the scope. */
export default function methodUpdate<
  Changes extends object = Free,
  Selector extends object = { _id: string },
>(
  formSchema?: Schema<Changes>,
  selectorSchema?: Schema<Selector>,
): Schema<{ selector: Selector; changes: Changes } & Scope> {
  return new Schema({
    selector: selectorSchema ?? identifiable(),
    changes: formField(formSchema),
    ...scopedSchema.definition,
  });
}
