/*
 * Joins the view of the generic list to the shared widget wrapper.
 */
import { GenericListWidget } from "korvessa-ui/components/widgets/generic-list";
import { widget } from "korvessa-ui/containers/widgets/widget";

export default widget("GenericList")(GenericListWidget);
