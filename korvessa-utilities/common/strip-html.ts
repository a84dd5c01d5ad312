export { stripHtml as default, stripHtmlSimple } from "korvessa-utilities/common/html-text";
import { firstOf } from "korvessa-utilities/common/string";
import { type Config, type DOMPurify, getPurifier } from "korvessa-vendor/dompurify";

/** Answers HTML that takes the place of a link or a run of text, or something false to leave it. */
type Transform = (address: string, text: string) => string | false | null | undefined;

export type SanitizeOptions = Readonly<{
  transformLinks?: Transform;
  transformText?: Transform;
  /** For the organisers' own pages and letters, which are laid out as they please. */
  keepsLayout?: boolean | undefined;
}>;

type Sanitizer = Pick<DOMPurify, "sanitize">;

/**
 * Rich text may neither take input, open over the page, begin to play by itself, nor restyle what is around it. Where its
 * links lead must not get hold of our page: without a `rel` browsers see to that.
 */
const RULES = {
  FORBID_TAGS: ["style", "form", "input", "button", "textarea", "select", "label", "dialog"],
  FORBID_ATTR: ["autoplay", "popover", "rel"],
  ADD_ATTR: ["target"],
} satisfies Config;

const COLOR = /^(?:#[\da-f]{3,8}|[a-z]+|(?:rgb|hsl)a?\([\d\s.,/%]+\))$/i;
const LENGTH = /^\d{1,3}(?:\.\d+)?(?:px|pt|em|rem|%)$/;

/**
 * What a text may say of its own look, with the values that can be meant. The first ones are those that our editor
 * writes; with the others, texts from other systems say their marks and the sizes of their pictures.
 */
const LOOK = new Map([
  ["color", COLOR],
  ["background-color", COLOR],
  ["font-family", /^[\p{L}\p{N}\s,'"._-]+$/u],
  ["font-size", new RegExp(`${LENGTH.source}|^(?:(?:xx?-)?(?:small|large)|medium)$`)],
  ["text-align", /^(?:left|center|right|justify|start|end)$/],
  ["float", /^(?:left|right)$/],
  ["display", /^none$/],
  ["max-width", LENGTH],
  ["max-height", LENGTH],
  ["background", COLOR],
  ["width", LENGTH],
  ["height", LENGTH],
  ["font-weight", /^(?:normal|bold|bolder|lighter|[1-9]00)$/],
  ["font-style", /^(?:normal|italic|oblique)$/],
  ["text-decoration", /^(?:none|underline|line-through)$/],
  ["vertical-align", /^(?:sub|super|top|middle|bottom|baseline)$/],
]);

/** The names of the blocks and links that our editor writes. Any other name might be one of the page's own. */
const CLASS = /-node$|^(?:editor-link|m-soft-break|pivot)$/;

const knownLook = (style: string): string =>
  style
    .split(";")
    .map((declaration) => {
      const [name = "", ...value] = declaration.split(":");
      return [name.trim().toLowerCase(), value.join(":").trim()] as const;
    })
    .filter(([name, value]) => LOOK.get(name)?.test(value))
    .map((known) => known.join(":"))
    .join(";");

const knownClasses = (names: string): string =>
  names
    .split(/\s+/)
    .filter((name) => CLASS.test(name))
    .join(" ");

function keepKnown(
  root: Element,
  attribute: "class" | "style" | "target",
  known: (value: string) => string,
): void {
  for (const element of root.querySelectorAll(`[${attribute}]`)) {
    const kept = known(element.getAttribute(attribute) ?? "");
    if (kept) element.setAttribute(attribute, kept);
    else element.removeAttribute(attribute);
  }
}

/** Browsers keep a page that was opened by a link away from ours only in this kind of new tab, not in one with a name. */
const knownTarget = (target: string): string => (target === "_blank" ? target : "");

/** The cleaned HTML as a tree, in a document in which nothing runs. */
function cleanTree(html: string, sanitizer: Sanitizer, keepsLayout = false): Element {
  const body = sanitizer.sanitize(html, { ...RULES, RETURN_DOM: true });
  // The sanitiser answers nothing in a page that it cannot work in; unclean HTML must not get through there.
  if (!body) throw new Error("The HTML sanitiser does not work in this page");
  keepKnown(body, "target", knownTarget);
  if (!keepsLayout) {
    keepKnown(body, "class", knownClasses);
    keepKnown(body, "style", knownLook);
  }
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
  { transformLinks, transformText, keepsLayout }: SanitizeOptions,
  sanitizer: Sanitizer,
): string {
  if (!html) return "";
  const body = cleanTree(html, sanitizer, keepsLayout);
  if (!transformLinks && !transformText) return body.innerHTML;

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
