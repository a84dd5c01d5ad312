import AdvancedSelect from "korvessa-ui/components/forms/fields/advanced-select";
import type { AdvancedSelectProps } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import { clsx } from "korvessa-vendor/clsx";
import type { Editor } from "korvessa-vendor/slate";
import { ReactEditor, useSlate } from "korvessa-vendor/slate-react";

type Props = Omit<AdvancedSelectProps, "onChange" | "onSelect"> &
  Readonly<{ isActive?: boolean; onChoose: (editor: Editor, value: string) => void }>;

/**
 * A choice in the toolbar. The list opens within the editor, so that the editor keeps its look of being used. What is
 * shown can be chosen too: only the beginning of the selected text may have it.
 */
export function ToolbarSelect({ className, isActive, onChoose, ...rest }: Props) {
  const editor = useSlate();
  return (
    <AdvancedSelect
      {...rest}
      className={clsx(className, "editor-select", isActive && "active")}
      dropdownMatchSelectWidth={false}
      getPopupContainer={(trigger) => trigger.closest<HTMLElement>(".editor") ?? document.body}
      onSelect={(value) => {
        onChoose(editor, String(value));
        ReactEditor.focus(editor);
      }}
    />
  );
}
