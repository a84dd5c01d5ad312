import { Id, schema } from "korvessa-platform/schema/schema";

const scopeId = { ...Id, optional: true } as const;

/** In whose name and where a call is made. What the caller leaves out is filled from their connection. */
export const scopedSchema = schema({ accountId: scopeId, communityId: scopeId, siteId: scopeId });
