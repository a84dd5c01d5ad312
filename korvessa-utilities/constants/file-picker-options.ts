import { table } from "./table";

/** What is kept of a picked file. */
export const FILE_FIELDS = table(["url", "size", "type", "client", "filename", "mimetype"]);

const accept = table(["image/jpeg", "image/png"]);

/** What may be picked as an image, by its use. `imageMax` scales down, `imageMin` refuses; width, then height. */
export const FILE_PICKER_IMAGE_OPTIONS = table({
  profile: { accept, imageMax: [800, 800] },
  organizationHeaderBanner: { accept, imageMin: [1170, 145] },
  metadataInfoNativeApps: { accept },
  notificationImage: { accept },
  text: { imageMax: [1920, 1920] },
});
