import { isOfType } from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import type { EditorPlugin } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { isImage } from "korvessa-ui/components/shared/editors/meta/plugins/image/helpers";
import { parseHtml } from "korvessa-vendor/html-parser";
import { Editor, Node, Path, Transforms } from "korvessa-vendor/slate";
import type { NodeEntry } from "korvessa-vendor/slate";
import type { Image } from "korvessa-vendor/slate/nodes";

const imagesOf = (editor: Editor): NodeEntry<Image>[] => [
  ...Editor.nodes(editor, { at: [], match: isImage, voids: true }),
];

/** Those that have a number keep their order, and new ones follow. */
const byNumber = ([a]: NodeEntry<Image>, [b]: NodeEntry<Image>): number =>
  (a.attachment ? Number(a.id) : Infinity) - (b.attachment ? Number(b.id) : Infinity) || 0;

const isInPlace = ({ children }: Editor, images: readonly NodeEntry<Image>[]): boolean =>
  images.every(
    ([image, path], index) =>
      path.length === 1 &&
      path[0] === children.length - images.length + index &&
      image.attachment === true &&
      image.id === index,
  );

/** Brings all pictures to the end of the document and numbers them. Answers whether something was out of place. */
function gatherImages(editor: Editor): boolean {
  const images = imagesOf(editor);
  if (isInPlace(editor, images)) return false;
  const refs = images
    .toSorted(byNumber)
    .map(([image, path]) => [image, Editor.pathRef(editor, path)] as const);
  Editor.withoutNormalizing(editor, () => {
    refs.forEach(([image, ref], id) => {
      const at = ref.unref();
      if (!at) return;
      const [parent, around] = Editor.parent(editor, at);
      Transforms.removeNodes(editor, { at, voids: true });
      const isLeftEmpty =
        isOfType("paragraph", "flow")(parent) && Node.string(Node.get(editor, around)).trim() === "";
      if (isLeftEmpty && editor.children.length > 1) Transforms.removeNodes(editor, { at: around });
      const attachment: Image = { ...image, inline: undefined, attachment: true, id };
      Transforms.insertNodes(editor, attachment, { at: [editor.children.length] });
    });
  });
  return true;
}

/** Whether the caret stands at the end of the text, with nothing behind it but attachments. */
function isBeforeImages(editor: Editor): boolean {
  const { selection, children } = editor;
  const end = children.findLastIndex((node) => !isImage(node));
  return selection !== null && end >= 0 && Editor.isEnd(editor, selection.focus, [end]);
}

/** Pictures stand behind the text, where they are not seen: the strip below the editor shows them. */
export const attachmentsPlugin: EditorPlugin = {
  type: "attachment",
  extend(editor) {
    const { deleteForward, normalizeNode } = editor;
    editor.deleteForward = (unit) => {
      if (!isBeforeImages(editor)) deleteForward(unit);
    };
    editor.normalizeNode = (entry, options) => {
      if (entry[1].length > 0 || !gatherImages(editor)) normalizeNode(entry, options);
    };
  },
};

/** Removes the attachments that a text has no more. */
export function keepAttachments(editor: Editor, html: string): void {
  const kept = new Set([...parseHtml(html).querySelectorAll("img")].map(({ id }) => id));
  const gone = imagesOf(editor).filter(([{ id }]) => !kept.has(`attachment-${id}`));
  Editor.withoutNormalizing(editor, () => {
    for (const [, at] of gone.toSorted(([, a], [, b]) => Path.compare(b, a)))
      Transforms.removeNodes(editor, { at, voids: true });
  });
}
