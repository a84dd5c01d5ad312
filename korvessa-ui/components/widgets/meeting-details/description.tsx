/*
 * Draws the text as HTML in a styled wrapper, which carries the class for link tracking and, in
 * video mode, one more.
 */
import { HTMLComponent } from "korvessa-ui/components/shared/attributes/components/html";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { LINK_TRACKING_CLASSNAME } from "korvessa-utilities/constants";
import { CORDOVA_BROWSER_TARGETS } from "korvessa-utilities/lib/cordova/cordova";
import { memo } from "korvessa-vendor/react";

/**
 * memo compares these props by identity, so a styleName made anew on each render of the parent
 * would have the text drawn again.
 */
type Props = Readonly<{ styleName: StyleName; description?: string | undefined; isInVideoMode?: boolean }>;

/** What the session is about. It stays as it is while the page around it changes. */
export const Description = memo(function Description({ styleName, description, isInVideoMode }: Props) {
  return (
    <div {...styleName("meetingBodyText", isInVideoMode && "video-mode", LINK_TRACKING_CLASSNAME)}>
      <HTMLComponent value={description} cordovaTarget={CORDOVA_BROWSER_TARGETS.EXTERNAL} />
    </div>
  );
});
