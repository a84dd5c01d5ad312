import FacebookPostView from "korvessa-ui/components/widgets/facebook-post/facebook-post";
import { widget } from "korvessa-ui/containers/widgets/widget";

/** A post of Facebook. */
export default widget("FacebookPostWidget")(FacebookPostView);
