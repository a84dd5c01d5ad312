/*
 * Joins the view of the HTML columns to the shared widget wrapper.
 */
import HtmlColumnsView from "korvessa-ui/components/widgets/html-columns/html-columns";
import { widget } from "korvessa-ui/containers/widgets/widget";

export default widget("HtmlColumns")(HtmlColumnsView);
