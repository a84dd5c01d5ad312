/*
 * Embeds a Twitter timeline and replaces it with a message if the service finishes without drawing
 * anything. `OutsideEmbed` calls `open` with its element, and only after the service is done does
 * `isEmpty` look at the result.
 */
import { TIMELINE_TWEETS_LIMIT } from "korvessa-ui/components/constants";
import { OutsideEmbed } from "korvessa-ui/components/widgets/outside-embed";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { openTwitterTimeline } from "korvessa-utilities/lib/embeds/twitter";
import { useState } from "korvessa-vendor/react";

/** Whether the service has drawn nothing. A frame of another site cannot be looked into, and counts as filled. */
function isEmpty(element: Element): boolean {
  const frame = element.querySelector("iframe");
  if (!frame) return true;
  // The browser gives null for the document of a frame from another origin, so such a frame is not
  // empty. A readable page without content is.
  const page = frame.contentDocument;
  return page !== null && !page.body?.innerHTML;
}

/** The posts that an address of Twitter shows. */
const TwitterTimeline = ({ styleName, style, widgetConfig }: WidgetViewProps<"TwitterTimeline">) => {
  // Starts as true because the embed must be mounted before anyone can tell whether it fills.
  const [hasTimeline, setHasTimeline] = useState(true);
  const address = widgetConfig.twitterWidgetUrl;
  const open = async (element: HTMLElement, url: string): Promise<void> => {
    await openTwitterTimeline(element, url, { height: "900", limit: TIMELINE_TWEETS_LIMIT });
    if (isEmpty(element)) setHasTimeline(false);
  };
  // Stands after the hook, which has to run on each render.
  if (!address) return null;
  return (
    <WidgetFrame styleName={styleName} style={style}>
      {!hasTimeline && <h1> Widget Config Id incorrect </h1>}
      {hasTimeline && (
        <OutsideEmbed service="Twitter" address={address} open={(element) => open(element, address)} />
      )}
    </WidgetFrame>
  );
};

export default styleNames()(TwitterTimeline);
