/*
 * Joins the view of the icon to the shared widget wrapper.
 */
import IconView from "korvessa-ui/components/widgets/icon/icon";
import { widget } from "korvessa-ui/containers/widgets/widget";

export default widget("Icon")(IconView);
