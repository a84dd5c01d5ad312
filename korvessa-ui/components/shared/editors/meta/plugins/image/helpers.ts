import {
  closest,
  insertBeside,
  isOfType,
  outerBlock,
} from "korvessa-ui/components/shared/editors/meta/editor/helpers";
import { FLOW } from "korvessa-ui/components/shared/editors/meta/plugins/flow/html";
import { uploadInView } from "korvessa-ui/components/forms/fields/single-file-picker/choose-and-upload";
import { fitPicture } from "korvessa-ui/components/forms/fields/single-file-picker/fit-picture";
import { holdForm } from "korvessa-ui/composers/with-redux-form/on-its-way";
import { showFailed } from "korvessa-ui/notifications/notices";
import { _console } from "korvessa-utilities/common/console";
import { FILE_PICKER_IMAGE_OPTIONS } from "korvessa-utilities/constants/file-picker-options";
import { Editor, Node, Path, Transforms } from "korvessa-vendor/slate";
import type { NodeEntry, Point } from "korvessa-vendor/slate";
import { ReactEditor } from "korvessa-vendor/slate-react";
import type { Image, ImageData } from "korvessa-vendor/slate/nodes";
import { createImage, IMAGE } from "./html";

const isFlow = isOfType(FLOW);
export const isImage = isOfType(IMAGE);

/** Where the picture stands that somebody drags. */
export const dragged = new WeakMap<Editor, Path>();

/** The selected picture. */
export const getBlock = (editor: Editor): NodeEntry<Image> | undefined => closest(editor, IMAGE);

/** The place of a picture that is on its way. What is typed until it has arrived stays. */
export function reservePlace(editor: Editor, at?: Path): (image: ImageData) => void {
  const path = at ?? (editor.selection ? outerBlock(editor, editor.selection.focus.path) : undefined);
  const ref = path && Editor.pathRef(editor, path);
  return (image) => {
    const place = ref?.current ?? [editor.children.length - 1];
    insertBeside(editor, createImage(image), place);
  };
}

export const insertBlock = (editor: Editor, image: ImageData): void => reservePlace(editor)(image);

const IMAGE_ADDRESS = /^https?:\/\/[^\s"'<>]+\.(?:apng|avif|gif|jpe?g|png|svg|webp)(?:[?#][^\s"'<>]*)?$/i;

/** A pasted text that is nothing but the address of a picture becomes that picture. Answers whether it was one. */
export function insertFromUrl(editor: Editor, text: string): boolean {
  const address = text.trim();
  if (!IMAGE_ADDRESS.test(address)) return false;
  insertBlock(editor, { src: address });
  return true;
}

/** Uploads the pictures among files, and puts each in when it has arrived. Answers whether there were any. */
export function insertFromFiles(editor: Editor, files: Iterable<File>, at?: Path): boolean {
  const pictures = [...files].filter(({ type }) => type.startsWith("image/"));
  for (const file of pictures) {
    const insert = reservePlace(editor, at);
    const end = holdForm(ReactEditor.toDOMNode(editor, editor));
    uploadInView(file, (picture) => fitPicture(picture, FILE_PICKER_IMAGE_OPTIONS.text)).then(
      ({ url, filename }) => {
        insert({ src: url, alt: filename });
        end(true);
      },
      (error: unknown) => {
        end(false);
        _console.error("Error selecting image to upload", error);
        showFailed(`${file.name} could not be uploaded. Please try again.`);
      },
    );
  }
  return pictures.length > 0;
}

/** Moves a dragged picture behind another block, or before it when it is dropped at its beginning. */
export function moveBlock(editor: Editor, from: Path, target: Point): void {
  const image = Node.get(editor, from);
  if (!isImage(image)) return;
  const around = Editor.parent(editor, from);
  const source = isFlow(around[0]) && around[0].children.length === 1 ? around : ([image, from] as const);
  const [block, path] = source;
  const to = outerBlock(editor, target.path);
  const isBefore = Editor.isStart(editor, target, to);
  if (Path.equals(to, path) || Path.isAncestor(path, to) || !("type" in block)) return;
  Editor.withoutNormalizing(editor, () => {
    const ref = Editor.pathRef(editor, to);
    Transforms.removeNodes(editor, { at: path });
    const place = ref.unref();
    const moved = isImage(block) ? { ...block, inline: undefined } : block;
    if (place && isBefore) Transforms.insertNodes(editor, moved, { at: place });
    else if (place) insertBeside(editor, moved, place);
  });
}

/** The side at which a picture floats. */
export const getFlow = (editor: Editor, path: Path): string | undefined => {
  const [parent] = Editor.parent(editor, path);
  return isFlow(parent) ? parent.flow : undefined;
};

/** Lets a picture float at one side, with the text that follows beside it; without a side it stands alone again. */
export function setFlow(editor: Editor, path: Path, flow: "left" | "right" | undefined): void {
  const [parent, around] = Editor.parent(editor, path);
  if (isFlow(parent)) {
    if (flow) Transforms.setNodes(editor, { flow }, { at: around });
    else Transforms.unwrapNodes(editor, { at: around });
    return;
  }
  const image = Node.get(editor, path);
  if (!flow || !isImage(image)) return;
  if (!image.inline) return Transforms.wrapNodes(editor, { type: FLOW, flow, children: [] }, { at: path });
  // A floating block stands before its paragraph, not within it.
  const at = outerBlock(editor, path);
  Editor.withoutNormalizing(editor, () => {
    Transforms.removeNodes(editor, { at: path });
    const block = { ...image, inline: undefined };
    Transforms.insertNodes(editor, { type: FLOW, flow, children: [block] }, { at });
    Transforms.select(editor, Editor.start(editor, at));
  });
}
