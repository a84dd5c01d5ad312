/*
 * Adds an optional picture, whose url may be absent as well.
 */
import { schema } from "korvessa-platform/schema/schema";

const picture = schema({ url: { type: String, optional: true } });

const hasPicture = schema({ picture: { type: picture, optional: true } });

export default hasPicture;
