import { SystemCheckWidget } from "korvessa-ui/components/widgets/system-check";
import { widget } from "korvessa-ui/containers/widgets/widget";

/** Whether the member's device is fit for the event. */
export default widget("SystemCheck")(SystemCheckWidget);
