import { schema } from "korvessa-platform/schema/schema";

/** Marks generated documents. Its collection takes the mark away when somebody edits one. */
const sampleData = schema({ isSample: { type: Boolean, optional: true } });

export default sampleData;
