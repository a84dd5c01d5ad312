import { BannerAdWidget } from "korvessa-ui/components/widgets/banner-ad";
import { widget } from "korvessa-ui/containers/widgets/widget";

/** Advertisements that take turns. */
export default widget("BannerAd")(BannerAdWidget);
