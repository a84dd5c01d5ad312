import { parseHtml } from "korvessa-vendor/html-parser";

/** A paragraph with attributes that holds nothing but this picture goes with it; any other stays. */
function withItsParagraph(image: Element): Element {
  const { parentElement: around } = image;
  const isImageParagraph =
    around?.localName === "p" && around.attributes.length > 0 && around.childNodes.length === 1;
  return isImageParagraph ? around : image;
}

/**
 * The HTML without its pictures. It is read as a tree: text patterns take what looks like a tag within an attribute
 * for one, and leave behind what is one then.
 */
export function removeImagesParagraphs(html: string): string {
  if (!/<img/i.test(html)) return html;
  const { body } = parseHtml(html);
  for (const image of body.querySelectorAll("img")) withItsParagraph(image).remove();
  return body.innerHTML;
}
