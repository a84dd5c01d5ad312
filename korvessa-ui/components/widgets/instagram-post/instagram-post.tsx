/*
 * Hands the configured address of a post to OutsideEmbed, together with the function that opens it
 * in the element it is given.
 */
import { OutsideEmbed } from "korvessa-ui/components/widgets/outside-embed";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { openInstagramPost } from "korvessa-utilities/lib/embeds/instagram";

/** A post of Instagram. */
const InstagramPost = ({ styleName, style, widgetConfig }: WidgetViewProps<"InstagramPost">) => {
  // Held in a constant so that the check below also narrows its type inside the open callback.
  // Without an address the frame is drawn empty.
  const address = widgetConfig.instagramPostUrl;
  return (
    <WidgetFrame styleName={styleName} style={style}>
      {address && (
        <OutsideEmbed
          service="Instagram"
          address={address}
          open={(element) => openInstagramPost(element, address)}
        />
      )}
    </WidgetFrame>
  );
};

export default styleNames()(InstagramPost);
