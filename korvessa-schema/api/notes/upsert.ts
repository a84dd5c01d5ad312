import { schema } from "korvessa-platform/schema/schema";
import {
  notesChangesSchema,
  notesDocSchema,
  notesSelectorSchema,
} from "korvessa-schema/components/notes/form";
import { methodUpsert } from "korvessa-schema/types/helpers";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";

/** What the writer had before them when they could not see what else was saved meanwhile. */
const writtenOfflineSchema = schema({ basedOn: { type: String, optional: true } });

export const notesUpsertSchema = methodUpsert(notesSelectorSchema, notesChangesSchema, notesDocSchema)
  .extend(scopedSchema)
  .extend(writtenOfflineSchema);
