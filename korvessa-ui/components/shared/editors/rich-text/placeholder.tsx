import type { ReactNode } from "korvessa-vendor/react";
import { Editor } from "korvessa-vendor/slate";
import { useSlate } from "korvessa-vendor/slate-react";

type Props = Readonly<{ onClick: () => void; children: ReactNode }>;

/** What to write here, as long as nobody has: one character is taken for nothing. */
export function Placeholder({ onClick, children }: Props) {
  const editor = useSlate();
  const isUnused = editor.children.length === 1 && Editor.string(editor, []).length <= 1;
  if (!isUnused) return null;
  return (
    <span className="editor-placeholder" onClick={onClick}>
      {children}
    </span>
  );
}
