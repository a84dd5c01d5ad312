/*
 * Joins the video view to the widget composer as "EmbedVideoWidget".
 */
import EmbedVideoView from "korvessa-ui/components/widgets/embed-video/embed-video";
import { widget } from "korvessa-ui/containers/widgets/widget";

export default widget("EmbedVideoWidget")(EmbedVideoView);
