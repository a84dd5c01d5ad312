/*
 * Puts a stored rich text into a DisplayBlock and leaves the markup to RenderHtml. A value that is
 * neither text nor number arrives there as undefined, through toText. Links use the internal
 * Cordova target unless the caller names another; a className is added to the block's own classes.
 */
import { DisplayBlock, toText } from "korvessa-ui/components/shared/attributes/components/display";
import type { DisplayProps } from "korvessa-ui/components/shared/attributes/components/display";
import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import { LINK_TRACKING_CLASSNAME } from "korvessa-utilities/constants";
import { CORDOVA_BROWSER_TARGETS } from "korvessa-utilities/lib/cordova/cordova";

/** Rich text as it is stored. */
export const HTMLComponent = ({
  value,
  styleName = styleNameDefault,
  cordovaTarget = CORDOVA_BROWSER_TARGETS.INTERNAL,
  ...rest
}: DisplayProps) => (
  <DisplayBlock {...rest} kind={`${LINK_TRACKING_CLASSNAME} widget-attribute_html`}>
    <RenderHtml {...styleName("rte")} html={toText(value)} cordovaTarget={cordovaTarget} linksAddresses />
  </DisplayBlock>
);

export default HTMLComponent;
