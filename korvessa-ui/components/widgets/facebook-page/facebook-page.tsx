/*
 * Draws the timeline of the configured Facebook page inside a widget frame, through the embed that
 * the post widget uses too.
 */
import { FacebookEmbed } from "korvessa-ui/components/widgets/facebook-page/facebook-embed";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";

/** A page of Facebook. */
const FacebookPage = ({ styleName, style, widgetConfig }: WidgetViewProps<"FacebookPage">) => {
  // Without an address the frame is still drawn but stays empty, so no plugin is opened for
  // nothing.
  const address = widgetConfig.facebookPageUrl;
  return (
    <WidgetFrame styleName={styleName} style={style}>
      {address && <FacebookEmbed kind="page" address={address} tabs="timeline" />}
    </WidgetFrame>
  );
};

export default styleNames()(FacebookPage);
