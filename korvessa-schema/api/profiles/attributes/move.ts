import { Id, schema } from "korvessa-platform/schema/schema";

/** Puts an item of an ordered list behind another one. */
export const move = schema({ id: Id, afterId: Id });
