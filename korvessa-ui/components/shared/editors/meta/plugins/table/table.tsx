/*
 * Offers the four table operations as buttons beside the table plugin. Each button hands the
 * editor and the name of its operation to changeTable, which finds the place itself.
 */
import type { EditorControl } from "korvessa-ui/components/shared/editors/meta/editor/plugin";
import { ToolbarButton } from "korvessa-ui/components/shared/editors/meta/editor/toolbar-button";
import { changeTable } from "./helpers";
import type { TableOperation } from "./helpers";
import { tablePlugin } from "./plugin";

const BUTTONS: readonly Readonly<{
  /**
   * The type takes its names from the operations in the helpers, so a name that does not exist
   * there fails to compile.
   */
  operation: TableOperation;
  /**
   * Two buttons show "+" and two show "×", so the label is what tells them apart.
   */
  label: string;
  className: string;
  text: string;
}>[] = [
  { operation: "insertRow", label: "Add a row", className: "insert-row-button", text: "+" },
  { operation: "removeRow", label: "Remove the row", className: "remove-row-button", text: "×" },
  { operation: "insertColumn", label: "Add a column", className: "insert-column-button", text: "+" },
  { operation: "removeColumn", label: "Remove the column", className: "remove-column-button", text: "×" },
];

/**
 * The operation is also the React key, so each may stand in the list only once.
 */
const TableButtons = () => (
  <div className="editor-button-group">
    {BUTTONS.map(({ operation, label, className, text }) => (
      <ToolbarButton
        key={operation}
        className={className}
        label={label}
        icon={<span className="editor-table-icon">{text}</span>}
        onPress={(editor) => changeTable(editor, operation)}
      />
    ))}
  </div>
);

export const tableControls: EditorControl = { plugin: tablePlugin, Control: TableButtons };
