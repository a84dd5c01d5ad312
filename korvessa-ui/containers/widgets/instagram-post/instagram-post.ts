import InstagramPostView from "korvessa-ui/components/widgets/instagram-post/instagram-post";
import { widget } from "korvessa-ui/containers/widgets/widget";

/** A post of Instagram. */
export default widget("InstagramPost")(InstagramPostView);
