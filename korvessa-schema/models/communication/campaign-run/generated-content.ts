import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

/** A campaign's content as one person was sent it. */
export const GeneratedContent = schema({ subject: text, summary: text, content: text, imageUrl: text });
