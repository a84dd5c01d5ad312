/*
 * Makes a widget of the button's view, adding no data.
 */
import ButtonView from "korvessa-ui/components/widgets/button/button";
import { widget } from "korvessa-ui/containers/widgets/widget";

export default widget("Button")(ButtonView);
