/*
 * Renders the attachments of the open text. They are fed with the stored form of the editor's
 * present nodes, and a changed feed goes to keepAttachments together with the editor.
 */
import { Attachments } from "korvessa-ui/components/shared/editors/attachments";
import { keepAttachments } from "korvessa-ui/components/shared/editors/meta/plugins/attachments/attachments";
import type { AttachmentsConfig } from "korvessa-utilities/common/attachments";
import { useSlate } from "korvessa-vendor/slate-react";
import type { StoredValue } from "./stored-value";

type Props = Readonly<{ stored: StoredValue; config: AttachmentsConfig; preview: boolean }>;

/** The pictures that go with the text of the editor. */
export function AttachmentStrip({ stored, config, preview }: Props) {
  // Brings a new render with each change of the editor, which keeps the feed current.
  const editor = useSlate();
  return (
    <Attachments
      className="editor-attachments"
      feed={stored.write(editor.children)}
      config={config}
      preview={preview}
      onChange={(feed) => keepAttachments(editor, feed)}
    />
  );
}
