/*
 * Puts one video player into the widget's frame, with the address from the widget's settings as
 * its only source; the div around it carries the style that the player sits in.
 */
import { VideoPlayer } from "korvessa-ui/components/shared/video-player";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";

/** A video of a page's own. */
const EmbedVideo = ({ styleName, style, widgetConfig }: WidgetViewProps<"EmbedVideo">) => (
  <WidgetFrame styleName={styleName} style={style}>
    <div {...styleName("video")}>
      <VideoPlayer video={{ url: widgetConfig.videoURL }} />
    </div>
  </WidgetFrame>
);

export default styleNames()(EmbedVideo);
