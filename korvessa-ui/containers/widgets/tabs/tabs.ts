/*
 * Gives the tabs view its widget's configuration, style and scroll name.
 */
import { TabsWidget } from "korvessa-ui/components/widgets/tabs";
import { widget } from "korvessa-ui/containers/widgets/widget";

export default widget("Tabs")(TabsWidget);
