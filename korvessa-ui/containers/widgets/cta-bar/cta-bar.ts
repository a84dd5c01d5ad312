/*
 * Joins the call-to-action bar's view to the widget composer as "CtaBar".
 */
import { CtaBarWidget } from "korvessa-ui/components/widgets/cta-bar";
import { widget } from "korvessa-ui/containers/widgets/widget";

export default widget("CtaBar")(CtaBarWidget);
