import stripHtml from "korvessa-utilities/common/strip-html";

/** The plain text of an e-mail's markup, without its head. */
export function stripMjml(markup: string | null | undefined): string {
  return stripHtml(markup);
}
