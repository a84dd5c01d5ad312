import { schema } from "korvessa-schema/schema";

const text = { type: String, optional: true } as const;

/** A campaign's content as one person was sent it. */
export const GeneratedContent = schema({ subject: text, summary: text, content: text, imageUrl: text });

export default GeneratedContent;
