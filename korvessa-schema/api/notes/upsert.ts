import {
  notesChangesSchema,
  notesDocSchema,
  notesSelectorSchema,
} from "korvessa-schema/components/notes/form";
import { methodUpsert } from "korvessa-schema/types/helpers";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";

export const notesUpsertSchema = methodUpsert(notesSelectorSchema, notesChangesSchema, notesDocSchema).extend(
  scopedSchema,
);
