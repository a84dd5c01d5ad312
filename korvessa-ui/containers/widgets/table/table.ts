/*
 * Gives the table view its widget's configuration, style and scroll name.
 */
import { TableWidget } from "korvessa-ui/components/widgets/table";
import { widget } from "korvessa-ui/containers/widgets/widget";

export default widget("Table")(TableWidget);
