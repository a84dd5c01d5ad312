import { Schema } from "korvessa-platform/schema/schema";

/**
 * The arguments of a method that updates a document or creates it: which one, the fields to set, and with
 * `docSchema` what a new document holds besides. The scope is not among them.
 */
export default function methodUpsert<Selector extends object, Changes extends object = Selector>(
  selectorSchema: Schema<Selector>,
  changesSchema?: Schema<Changes>,
): Schema<{ selector: Selector; changes: Changes }>;
export default function methodUpsert<Selector extends object, Changes extends object, Doc extends object>(
  selectorSchema: Schema<Selector>,
  changesSchema: Schema<Changes> | undefined,
  docSchema: Schema<Doc>,
): Schema<{ selector: Selector; changes: Changes; doc: Doc }>;
export default function methodUpsert(
  selectorSchema: Schema<object>,
  changesSchema: Schema<object> = selectorSchema,
  docSchema?: Schema<object>,
): Schema<object> {
  return new Schema({
    selector: selectorSchema,
    changes: changesSchema,
    ...(docSchema && { doc: docSchema }),
  });
}
