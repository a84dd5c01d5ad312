/*
 * Puts the page header view into the widget wrapper as "PageHeader".
 */
import { PageHeaderWidget } from "korvessa-ui/components/widgets/page-header";
import { widget } from "korvessa-ui/containers/widgets/widget";

export default widget("PageHeader")(PageHeaderWidget);
