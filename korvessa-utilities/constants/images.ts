import { serviceAddress } from "./service-address";
import { table } from "./table";

/** The images that the app serves itself. */
const IMAGES_INTERNAL_HOST = "/packages/korvessa-styles/images/";
export const IMAGES_INTERNAL_THEMES_HOST = `${IMAGES_INTERNAL_HOST}themes/`;

/** Where default assets and theme images lie for outside readers; without an object store, in the app itself. */
export const IMAGES_S3_HOST = serviceAddress("images", IMAGES_INTERNAL_HOST);
export const IMAGES_S3_THEMES_HOST = serviceAddress("themeImages", IMAGES_INTERNAL_THEMES_HOST);

/** The file service: its image processing, and the content delivery that older documents name. */
export const IMAGES_FILESTACK_HOST = serviceAddress("fileService", "https://cdn.filestackcontent.com/");
export const LEGACY_IMAGES_FILESTACK_HOST = serviceAddress(
  "legacyFileService",
  "https://process.filestackapi.com/",
);

const BANNER = `${IMAGES_S3_HOST}event-banner-default.png`;

/** What stands in for an image that a community has not given. */
export const DEFAULT_IMAGES = table({
  LOGO: { value: "LOGO", url: `${IMAGES_S3_HOST}logo-default.png` },
  DARK_LOGO: { value: "DARK_LOGO", url: `${IMAGES_S3_HOST}logo-dark-default.png` },
  EMAIL_LOGO: { value: "EMAIL_LOGO", url: BANNER },
  EVENT_PICKER_BANNER: { value: "EVENT_PICKER_BANNER", url: BANNER },
});
