import { schema } from "korvessa-platform/schema/schema";

/** The deployment that wrote a document. Its collection keeps it. */
export const environment = schema({ env: { type: String, optional: true, readers: "administrators" } });
