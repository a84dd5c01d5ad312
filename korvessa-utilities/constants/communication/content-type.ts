import { table } from "../table";

/** The format of a campaign's content: the editor's rich text, e-mail markup, or plain HTML. */
export const CONTENT_TYPE = table({ RTE: "rte", MJML: "mjml", HTML: "html" });
