import type { Rule } from "korvessa-styles/styles/style-module";

/** Content that was written as an e-mail and is shown in a page: its fixed widths have to give way. */
export const mjml = (): Rule => ({
  ".campaign-message, .preview_email": {
    "& table": { maxWidth: "100%" },
    "& img": { maxWidth: "100%", height: "auto" },
  },
});
