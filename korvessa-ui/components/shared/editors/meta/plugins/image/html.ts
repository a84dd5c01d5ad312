/*
 * Translates pictures between the editor's nodes and HTML, in both directions. A plain picture is
 * an img element; a linked one is an img inside an anchor with a class of its own, and that class
 * is what tells it from a text link on the way back. What one direction writes, the other must be
 * able to read, so a change to an attribute here needs its counterpart.
 */
import { readLink } from "korvessa-ui/components/shared/editors/meta/plugins/link/html";
import { compact } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import type { Rule } from "korvessa-ui/components/shared/editors/meta/plugins/rule";
import {
  readStyle,
  writeElement,
  writeStyle,
} from "korvessa-ui/components/shared/editors/meta/serializers/markup";
import type { Image, ImageData } from "korvessa-vendor/slate/nodes";

export const IMAGE = "image";
export const IMAGE_CLASS = "image-node";
export const IMAGE_LINKED_CLASS = "image-linked-node";

const ATTACHMENT_ID = /^attachment-(\d+)$/;

/**
 * Slate needs a text in each element, so a picture carries an empty one.
 */
export const createImage = (data: ImageData): Image => ({ type: IMAGE, ...data, children: [{ text: "" }] });

/**
 * An id of "attachment-12" becomes attachment true with the number 12, whereas "logo" stays a
 * plain string id. An alt attribute that is present but empty is kept apart from a missing one.
 */
function readImage(element: Element): ImageData {
  const id = element.getAttribute("id") ?? "";
  const style = readStyle(element);
  const number = ATTACHMENT_ID.exec(id)?.[1];
  return {
    ...compact({
      src: element.getAttribute("src") ?? undefined,
      alignment: style["text-align"],
      restrict: element.hasAttribute("data-restrict") || undefined,
    }),
    ...(element.hasAttribute("alt") && { alt: element.getAttribute("alt") ?? "" }),
    ...(number ? { attachment: true, id: Number(number) } : id && { id }),
  };
}

/**
 * The size limit is written twice: the styles make it visible, but only data-restrict is read
 * back.
 */
function writeImage({ src, alt, id, attachment, restrict, alignment }: ImageData): string {
  return writeElement("img", {
    src,
    alt,
    id: attachment ? `attachment-${id}` : id,
    class: IMAGE_CLASS,
    "data-restrict": restrict,
    style: writeStyle({
      display: attachment && "none",
      "text-align": alignment,
      "max-width": restrict && "100%",
      "max-height": restrict && "300px",
    }),
  });
}

export const imageRule: Rule = {
  htmlSerialize(node) {
    if (node.type !== IMAGE) return undefined;
    const { link } = node;
    if (!link) return writeImage(node);
    const { href, target = "_blank" } = link;
    return writeElement("a", { class: IMAGE_LINKED_CLASS, href, target }, writeImage(node));
  },
  htmlDeserialize(element) {
    if (element.localName === "img") return createImage(readImage(element));
    // Other anchors are left to other rules, such as the one for text links.
    if (!element.classList.contains(IMAGE_LINKED_CLASS)) return undefined;
    const image = element.querySelector("img");
    return image ? createImage({ ...readImage(image), link: readLink(element) }) : undefined;
  },
};
