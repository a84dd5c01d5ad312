/*
 * Joins the custom HTML view to the widget composer as "CustomHtml".
 */
import CustomHtmlView from "korvessa-ui/components/widgets/custom-html/custom-html";
import { widget } from "korvessa-ui/containers/widgets/widget";

export default widget("CustomHtml")(CustomHtmlView);
