/** What can hold a widget and does nothing by itself. */
const HOLDERS = [
  "address",
  "article",
  "aside",
  "blockquote",
  "div",
  "figure",
  "footer",
  "header",
  "main",
  "nav",
  "section",
  "span",
] as const;

export type OuterElement = (typeof HOLDERS)[number];

/** The name of the element around a widget, where its administrators have chosen one. */
export const outerElementOf = ({
  tagName,
}: Readonly<{ tagName?: string | undefined }>): OuterElement | undefined => {
  const chosen = tagName?.toLowerCase();
  return HOLDERS.find((name) => name === chosen);
};
