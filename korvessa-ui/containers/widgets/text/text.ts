/*
 * Gives the text view its widget's configuration, style and scroll name.
 */
import TextWidget from "korvessa-ui/components/widgets/text/text";
import { widget } from "korvessa-ui/containers/widgets/widget";

export default widget("Text")(TextWidget);
