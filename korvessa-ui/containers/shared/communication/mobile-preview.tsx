/*
 * Draws a campaign like a notification on a phone, headed by the icon and name of the community's
 * app. It waits for these behind a loading sign. After that a single state, collapsed or not,
 * decides where the picture stands and whether the button's label is shown.
 */
import { Image } from "korvessa-ui/components/image/image";
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import { CentralizedLoading } from "korvessa-ui/components/shared/centralized-loading";
import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { useNativeAppIconAndName } from "korvessa-ui/containers/shared/communication/helpers";
import { imageUrlOf } from "korvessa-ui/containers/shared/communication/short-form";
import type { ShortForm } from "korvessa-ui/containers/shared/communication/short-form";
import { decode } from "korvessa-vendor/html-entities";
import { useState } from "korvessa-vendor/react";

type Props = ShortForm & Readonly<{ communityId: string }>;

/** A campaign as a phone announces it. A tap shows all of it, or less again. */
export function MobileNotificationPreview({ communityId, ...campaign }: Props) {
  const { isLoading, appIconUrl, appName } = useNativeAppIconAndName(communityId);
  const [isCollapsed, setIsCollapsed] = useState(true);
  // Stands below both hooks on purpose: React needs the same hooks in the same order at each
  // render, and an earlier return would change their number once loading ends.
  if (isLoading) return <CentralizedLoading />;
  // `decode` gets a text even when the subject is undefined. Unlike the card in the app, this
  // preview puts no dummy texts in the place of missing ones.
  const { shortFormSubject = "", shortFormContent, shortFormCtaLabel } = campaign;
  const image = imageUrlOf(campaign);
  // The picture appears at most once: small beside the text while collapsed, large above it when
  // open. The button's label lies outside the element that listens for taps, so a tap on it does
  // not collapse the notification again. While collapsed, the label is hidden even if the campaign
  // has one.
  return (
    <div className="preview_notification-wrap">
      <div
        {...BUTTON_ROLE}
        className="preview_notification"
        aria-expanded={!isCollapsed}
        onClick={() => setIsCollapsed(!isCollapsed)}
      >
        <div className="preview_notification-source">
          {appIconUrl && <Image src={appIconUrl} alt="App Icon" />}
          <span>{appName}</span>
        </div>
        {!isCollapsed && image && (
          <div className="preview_notification-rich-image-container">
            <Image className="preview_notification-rich-image" src={image} alt="Notification Image" />
          </div>
        )}
        <div className="preview_notification-content">
          <div className="preview_notification-content-text">
            <div className="preview_notification-title">{decode(shortFormSubject)}</div>
            <RenderHtml className="preview_notification-body" html={shortFormContent} />
          </div>
          {isCollapsed && image && (
            <div className="preview_notification-side-image-container">
              <Image className="preview_notification-side-image" src={image} alt="Notification Image" />
            </div>
          )}
        </div>
      </div>
      {!isCollapsed && shortFormCtaLabel && (
        <ul className="preview_notification-action-buttons">
          <li className="preview_notification-action-item">{shortFormCtaLabel}</li>
        </ul>
      )}
    </div>
  );
}
