import ImagePicker from "korvessa-ui/components/forms/fields/image-picker";
import { choosePicture } from "korvessa-ui/components/shared/editors/choose-picture";
import { isAltShift } from "korvessa-ui/components/shared/editors/meta/editor/keys";
import type { EditorControl, EditorPlugin } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { clsx } from "korvessa-vendor/clsx";
import type { Editor } from "korvessa-vendor/slate";
import { ReactEditor, useSlate } from "korvessa-vendor/slate-react";
import { dragged, getBlock, insertFromFiles, insertFromUrl, moveBlock, reservePlace } from "./helpers";
import { IMAGE } from "./html";

/** Lets somebody choose a picture. It goes where the caret is now, whatever is typed until it has arrived. */
function chooseImage(editor: Editor): void {
  const insert = reservePlace(editor);
  choosePicture(ReactEditor.toDOMNode(editor, editor), ({ filename, url }) =>
    insert({ src: url, alt: filename }),
  );
}

export const imagePlugin: EditorPlugin = {
  type: IMAGE,
  extend(editor) {
    const { insertData } = editor;
    editor.insertData = (data) => {
      const text = data.getData("text/plain");
      // Programs for tables and texts send a picture of what was copied along with it.
      const isDone = text ? insertFromUrl(editor, text) : insertFromFiles(editor, data.files);
      if (!isDone) insertData(data);
    };
  },
  onDrop(event, editor) {
    const from = dragged.get(editor);
    dragged.delete(editor);
    if (!from) return false;
    event.preventDefault();
    moveBlock(editor, from, ReactEditor.findEventRange(editor, event).anchor);
    return true;
  },
  onKeyDown(event, editor) {
    const isUpload = isAltShift(event, "m");
    if (isUpload) chooseImage(editor);
    return isUpload;
  },
};

/** The button that uploads a picture into the text. */
export const EditorImagePicker = () => {
  const editor = useSlate();
  return (
    <ImagePicker
      className={clsx("image-picker", getBlock(editor) && "active")}
      label=""
      icon="image"
      showFileUploadDialog={() => {
        chooseImage(editor);
        // Whoever has chosen a picture goes on writing.
        ReactEditor.focus(editor);
      }}
    />
  );
};

export const imageControls: EditorControl = { plugin: imagePlugin, Control: EditorImagePicker };
