/*
 * Draws a card with an icon and a name, and under the name a link if there is a text for it. It
 * keeps no state: the parent decides by its properties whether the link works, what it says and
 * how the card looks.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { clsx } from "korvessa-vendor/clsx";
import type { MouseEvent } from "korvessa-vendor/react";

type Props = Readonly<{
  name: string;
  icon: string;
  url?: string | undefined;
  /**
   * Read only while the card is not disabled.
   */
  linkText?: string | undefined;
  /** Why the video cannot be seen, or not yet. */
  helpText?: string | undefined;
  /**
   * Turns the link off and puts helpText in the place of linkText: with "Watch" and "Not ready
   * yet" a disabled card says "Not ready yet". The helpText is the card's title in either case.
   */
  disabled?: boolean | undefined;
  selected?: boolean | undefined;
  /**
   * Changes the card's class alone; text and link stay as they are.
   */
  isLive?: boolean | undefined;
  openInNewTab?: boolean | undefined;
  onClick?: ((event: MouseEvent) => void) | undefined;
  styleName: StyleName;
}>;

/** Offers a recording of a meeting, or its live stream. */
export const VideoCard = ({
  name,
  icon,
  url,
  linkText,
  helpText,
  disabled = false,
  selected = false,
  isLive = false,
  openInNewTab,
  onClick,
  styleName,
}: Props) => (
  <div
    className={clsx("video-card-content", disabled && "m-disabled", isLive && "m-live")}
    title={helpText}
    data-cy="time-to-start-counter"
  >
    <div className="video-card-img-preview">
      <Icon name={icon} />
    </div>
    <div className="video-card-content-title-container">
      <div className="video-card-content-title" data-cy="counter-title">
        {name}
      </div>
      {(helpText || linkText) && (
        <AppLink
          {...styleName("link", selected && "m-selected", disabled && "m-disabled")}
          to={url}
          enableLink={!disabled}
          openInNewTab={openInNewTab}
          onClick={onClick}
          data-cy="change-recording-or-go-to-live-button"
        >
          {disabled ? helpText : linkText}
        </AppLink>
      )}
    </div>
  </div>
);
