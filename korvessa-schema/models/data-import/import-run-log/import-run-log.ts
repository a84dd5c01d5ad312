import logMessageSchema from "korvessa-schema/models/data-import/import-run-log/log-message";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";

/** A row of a run, and what became of it. */
const importRunLogSchema = schema(
  {
    importRunId: Id,
    /** The record that the row created or updated. */
    linkToEntity: { ...Id, optional: true },
    inputRow: Object,
    inputRowRaw: { type: String, trim: false },
    /** The record before, and what was written to it. */
    existingRow: { type: Object, optional: true },
    persistRow: { type: Object, optional: true },
    messages: { type: Array, optional: true },
    "messages.$": logMessageSchema,
    detailedError: { type: String, optional: true },
    errored: Boolean,
    updated: Boolean,
    ignored: Boolean,
    added: Boolean,
    removed: Boolean,
    createdAt: { type: Date, optional: true },
  },
  "administrators",
).extend(communityOwned());

export type ImportRunLog = DocumentOf<typeof importRunLogSchema>;

export default importRunLogSchema;
