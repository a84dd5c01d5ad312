import { schema } from "korvessa-platform/schema/schema";

/** A document with this date counts as removed; unsetting it restores the document. */
const removable = schema({ removedAt: { type: Date, optional: true } });

export default removable;

/** Whether a document may be removed at all; nobody has to say so for a new one. */
export const isRemovable = schema({ isRemovable: { type: Boolean, optional: true, defaultValue: true } });
