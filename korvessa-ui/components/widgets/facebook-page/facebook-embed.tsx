/*
 * Opens a Facebook plugin inside an OutsideEmbed, fitted to the element that it is given.
 */
import { setting, settings } from "korvessa-platform/settings";
import { OutsideEmbed } from "korvessa-ui/components/widgets/outside-embed";
import { openFacebookPlugin } from "korvessa-utilities/lib/embeds/facebook";
import type { FacebookPlugin } from "korvessa-utilities/lib/embeds/facebook";

/** How wide the service draws where there is room. */
const WIDTH = 500;

function appId(): string | undefined {
  // A setting that is not a string counts as absent.
  const id = setting("facebookAppId", settings.public);
  return typeof id === "string" ? id : undefined;
}

/** A page or a post of Facebook. */
export const FacebookEmbed = ({ address, ...plugin }: Omit<FacebookPlugin, "width">) => (
  <OutsideEmbed
    service="Facebook"
    address={address}
    open={(element) => {
      // A measured width of 0 falls back to 500. So 320 gives "320", while 800 and 0 both give
      // "500".
      const width = `${Math.min(WIDTH, element.clientWidth || WIDTH)}`;
      return openFacebookPlugin(element, appId(), { ...plugin, address, width });
    }}
  />
);
