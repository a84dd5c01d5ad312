import { schema } from "korvessa-platform/schema/schema";

/** The place of a document among its siblings, counted from 0. Its collection keeps places consecutive. */
const orderable = schema({ position: { type: Number, optional: true } });

export default orderable;
