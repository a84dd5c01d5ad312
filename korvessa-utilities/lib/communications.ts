import { CAMPAIGN_RESOURCE_URL_PARAM } from "korvessa-utilities/constants/communication/campaigns";

const IMAGE_SOURCE = /(<img\b[^>]*?\ssrc=")([^"]*)(")/gi;

/** Lets the images of a campaign come through the app's own address, since others may not be shown in its pages. */
export const proxyExternalImage = (html: string | null | undefined): string | null =>
  html
    ? html.replace(
        IMAGE_SOURCE,
        (_, start: string, source: string, end: string) =>
          `${start}${window.location.origin}/?${CAMPAIGN_RESOURCE_URL_PARAM}=${source}${end}`,
      )
    : null;
