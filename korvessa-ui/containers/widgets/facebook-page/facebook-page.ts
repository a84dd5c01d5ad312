import FacebookPageView from "korvessa-ui/components/widgets/facebook-page/facebook-page";
import { widget } from "korvessa-ui/containers/widgets/widget";

/** A page of Facebook. */
export default widget("FacebookPageWidget")(FacebookPageView);
