/*
 * Draws one configured Facebook post inside a widget frame; unlike the page widget it passes no
 * tabs to the shared embed.
 */
import { FacebookEmbed } from "korvessa-ui/components/widgets/facebook-page/facebook-embed";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";

/** A post of Facebook. */
const FacebookPost = ({ styleName, style, widgetConfig }: WidgetViewProps<"FacebookPost">) => {
  // The embed is created only when there is an address; otherwise the frame has no content.
  const address = widgetConfig.facebookPostUrl;
  return (
    <WidgetFrame styleName={styleName} style={style}>
      {address && <FacebookEmbed kind="post" address={address} />}
    </WidgetFrame>
  );
};

export default styleNames()(FacebookPost);
