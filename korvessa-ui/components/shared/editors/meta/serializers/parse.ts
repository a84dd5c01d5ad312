import { parseHtml } from "korvessa-vendor/html-parser";

const TAG = /<(\/?)([a-z][^\s/>]*)((?:[^>"']|"[^"]*"|'[^']*')*)>/gi;

/** Stands for "p" while a text is read: a parser ends that element before any block, also one that was stored inside. */
export const PARAGRAPH_TAG = "text-paragraph";

const withTag = (html: string): string =>
  html.replace(TAG, (tag: string, slash: string, name: string, rest: string) =>
    name.toLowerCase() === "p" ? `<${slash}${PARAGRAPH_TAG}${rest}>` : tag,
  );

/** Stored rich text as a tree in which nothing runs. Paragraphs keep the blocks that were written into them. */
export const parseRichText = (html: string): Element => parseHtml(withTag(html)).body;

export const isParagraphTag = (element: Element): boolean => element.localName === PARAGRAPH_TAG;

export const isElement = (node: Node | null): node is Element => node?.nodeType === 1;
