/*
 * Wraps the plain separator view as a widget, adding no data.
 */
import SeparatorWidget from "korvessa-ui/components/widgets/separator/separator";
import { widget } from "korvessa-ui/containers/widgets/widget";

export default widget("Separator")(SeparatorWidget);
