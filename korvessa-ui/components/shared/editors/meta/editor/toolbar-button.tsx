import Button from "korvessa-ui/components/forms/fields/button";
import { clsx } from "korvessa-vendor/clsx";
import { useContext } from "korvessa-vendor/react";
import type { MouseEvent, ReactNode } from "korvessa-vendor/react";
import type { Editor } from "korvessa-vendor/slate";
import { ReactEditor, useSlate } from "korvessa-vendor/slate-react";
import { EditorInUse } from "./in-use";

type Props = Readonly<{
  label: string;
  /** The name of an icon, or an element. */
  icon: ReactNode;
  className?: string | undefined;
  /** What the text at the selection has already. */
  isActive?: boolean | undefined;
  disabled?: boolean | undefined;
  /** The keys that do the same. */
  keys?: string | undefined;
  /** What it opens takes the focus, which otherwise returns to the text. */
  opensPanel?: boolean | undefined;
  onPress: (editor: Editor) => void;
}>;

/** The selection stays where it is while something else is pressed. */
export const keepSelection = (event: MouseEvent): void => event.preventDefault();

export function ToolbarButton({
  label,
  icon,
  className,
  isActive,
  disabled,
  keys,
  opensPanel,
  onPress,
}: Props) {
  const editor = useSlate();
  const isInUse = useContext(EditorInUse);
  return (
    <Button
      isAppButton
      type="button"
      className={clsx(className, "editor-button", isActive && "active")}
      icon={icon}
      title={keys ? `${label} (${keys})` : label}
      aria-label={label}
      aria-pressed={isActive}
      disabled={disabled}
      onMouseDown={keepSelection}
      onClick={() => {
        onPress(editor);
        // Panels are there only while somebody is at work in the editor.
        if (!opensPanel || !isInUse) ReactEditor.focus(editor);
      }}
    />
  );
}
