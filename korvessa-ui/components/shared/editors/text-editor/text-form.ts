/*
 * Converts between the typed text of the text editor and its stored rich text. On the way in,
 * pictures are first put behind the text as markup, then cut off again by pattern, so that only
 * the typed part is escaped and searched for addresses. On the way back, the lines and the
 * pictures are read separately from the same stored value. An empty or missing value is returned
 * as it came.
 */
import { wrapInParagraph } from "korvessa-ui/components/shared/editors/meta/serializers/ensure-valid-format";
import html from "korvessa-ui/components/shared/editors/meta/serializers/html/html";
import { isInlineNode } from "korvessa-ui/components/shared/editors/meta/serializers/arrange";
import { writeElement } from "korvessa-ui/components/shared/editors/meta/serializers/markup";
import { writeAddresses } from "korvessa-ui/components/shared/editors/text-editor/addresses";
import { parseHtml } from "korvessa-vendor/html-parser";
import { decode } from "korvessa-vendor/html-entities";
import type { RichNode } from "korvessa-vendor/slate/nodes";

/**
 * `alt` does not outlast storing: `writeImage` leaves it out and `readImages` does not look for
 * it.
 */
export type TextImage = Readonly<{ id: string; src: string; alt?: string }>;

const writeImage = ({ id, src }: TextImage): string =>
  wrapInParagraph(writeElement("img", { id, class: "image-node", src }));

/** Pictures follow the text, each in a paragraph of its own. */
export const serializeImages = (text: string, images: readonly TextImage[]): string =>
  text + images.map(writeImage).join("");

/**
 * Wrapping a lone break and splitting there gives the markup on both sides of a paragraph's
 * content. It goes into the patterns unescaped, so it must hold no signs that mean something in a
 * pattern.
 */
const [BEFORE = "", AFTER = ""] = wrapInParagraph("\n").split("\n");
/**
 * The order of the attributes has to be that of `writeImage`, or pictures would be stored as typed
 * text.
 */
const IMAGE = String.raw`<img id="([^"<>]*)" class="image-node" src="([^"<>]*)"/>`;
const IMAGE_PARAGRAPH = new RegExp(`${BEFORE}${IMAGE}${AFTER}`, "g");
/**
 * It also matches nothing at the very end, so the search finds a place even without pictures.
 */
const IMAGES_AT_END = new RegExp(`(?:${BEFORE}${IMAGE}${AFTER})*$`);

const writeLine = (line: string): string => wrapInParagraph(writeAddresses(line));

/** What somebody has typed, with the pictures that `serializeImages` has put behind it, in the stored form. */
export function serializeEditorText(text: string): string {
  // For "Hello\n" with two pictures this is 6. The same markup with text behind it belongs to the
  // text and is escaped.
  const start = text.search(IMAGES_AT_END);
  // Decoded here because `writeImage` escapes again; otherwise "&amp;" would become "&amp;amp;".
  const images = [...text.slice(start).matchAll(IMAGE_PARAGRAPH)].map(([, id = "", src = ""]) => ({
    id: decode(id),
    src: decode(src),
  }));
  return serializeImages(text.slice(0, start).split("\n").map(writeLine).join(""), images);
}

const textIn = (nodes: readonly RichNode[]): string =>
  nodes.map((node) => ("text" in node ? node.text : textIn(node.children))).join("");

const isImage = (node: RichNode): boolean => "type" in node && node.type === "image";

/** A paragraph with nothing but a picture is no line. */
function linesOf(block: RichNode): string[] {
  if ("text" in block || isImage(block)) return [];
  // A block with other blocks in it, such as a list, gives the lines of each of them.
  if (!block.children.every(isInlineNode)) return block.children.flatMap(linesOf);
  const text = textIn(block.children);
  // An empty paragraph without a picture is still a line, which keeps the empty lines that were
  // typed.
  return text === "" && block.children.some(isImage) ? [] : [text];
}

/** The lines of a stored text, without its pictures. */
export const deserializeEditorText = <Value extends string | null | undefined>(
  stored: Value,
): Value | string =>
  stored ? html.deserialize(stored, { withTokens: false }).flatMap(linesOf).join("\n") : stored;

/** The pictures of a stored text. */
export const readImages = (stored: string): TextImage[] =>
  stored.includes("<img")
    ? [...parseHtml(stored).querySelectorAll("img")].map((image) => ({
        id: image.getAttribute("id") ?? "",
        src: image.getAttribute("src") ?? "",
      }))
    : [];
