export { stripHtml as default, stripHtmlSimple } from "korvessa-utilities/common/html-text";
import { firstOf } from "korvessa-utilities/common/string";
import { type Config, type DOMPurify, getPurifier } from "korvessa-vendor/dompurify";

/** Answers HTML that takes the place of a link or a run of text, or something false to leave it. */
type Transform = (address: string, text: string) => string | false | null | undefined;

export type SanitizeOptions = Readonly<{ transformLinks?: Transform; transformText?: Transform }>;

type Sanitizer = Pick<DOMPurify, "sanitize">;

/** Rich text may look as it likes, but neither take input nor restyle the page around it. */
const RULES = {
  FORBID_TAGS: ["style", "form", "input", "button", "textarea", "select"],
  ADD_ATTR: ["target"],
} satisfies Config;

/** The cleaned HTML as a tree, in a document in which nothing runs. */
function cleanTree(html: string, sanitizer: Sanitizer): Element {
  const body = sanitizer.sanitize(html, { ...RULES, RETURN_DOM: true });
  // The sanitiser answers nothing in a page that it cannot work in; unclean HTML must not get through there.
  if (!body) throw new Error("The HTML sanitiser does not work in this page");
  return body;
}

const SHOW_TEXT = 4;

function textsOf(root: Node, document: Document): Node[] {
  const walker = document.createTreeWalker(root, SHOW_TEXT);
  const texts: Node[] = [];
  while (walker.nextNode()) texts.push(walker.currentNode);
  return texts;
}

function replaceBy(node: Element | Node, html: string, document: Document): void {
  const template = document.createElement("template");
  template.innerHTML = html;
  node.parentNode?.replaceChild(template.content, node);
}

/**
 * Stored HTML without anything that could run. The transforms see the links and the texts outside of links of the
 * cleaned tree; what they answer is put in as it is, so they have to escape what they take over.
 */
export function sanitizeHtmlWith(
  html: string | null | undefined,
  { transformLinks, transformText }: SanitizeOptions,
  sanitizer: Sanitizer,
): string {
  if (!html) return "";
  if (!transformLinks && !transformText) return sanitizer.sanitize(html, RULES);

  const body = cleanTree(html, sanitizer);
  const document = body.ownerDocument;
  const texts = textsOf(body, document).filter((text) => !text.parentElement?.closest("a"));
  for (const link of body.querySelectorAll("a[href]")) {
    const replacement = transformLinks?.(link.getAttribute("href") ?? "", link.textContent ?? "");
    if (replacement) replaceBy(link, replacement, document);
  }
  for (const text of texts) {
    const content = text.textContent ?? "";
    const replacement = transformText?.(content, content);
    if (replacement) replaceBy(text, replacement, document);
  }
  return body.innerHTML;
}

export const sanitizeHtmlFromText = (
  html: string | null | undefined,
  options: SanitizeOptions = {},
): string => sanitizeHtmlWith(html, options, getPurifier());

/** Takes out everything after the first `limit` characters. Answers whether there was more. */
function cutText(root: Element, limit: number): boolean {
  let left = limit;
  for (const text of textsOf(root, root.ownerDocument)) {
    const content = text.textContent ?? "";
    if (content.length <= left) {
      left -= content.length;
      continue;
    }
    text.textContent = `${firstOf(content, left).trimEnd()}...`;
    for (let node: Node | null = text; node && node !== root; node = node.parentNode) {
      while (node.nextSibling) node.nextSibling.remove();
    }
    return true;
  }
  return false;
}

/**
 * HTML shortened to at most so many paragraphs (the elements at its top) and characters of text;
 * the empty text when it fits both limits and needs no cut.
 */
export function stripHtmlParagraphs(
  html: string | null | undefined,
  {
    paragraphCountLimit = Infinity,
    textLimit = Infinity,
  }: Readonly<{ paragraphCountLimit?: number; textLimit?: number }> = {},
): string {
  if (!html) return "";
  const body = cleanTree(html, getPurifier());
  const surplus = [...body.children].slice(paragraphCountLimit);
  for (const paragraph of surplus) paragraph.remove();
  const isCut = cutText(body, textLimit);
  if (!isCut && surplus.length === 0) return "";
  return body.innerHTML;
}
