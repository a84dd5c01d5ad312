import { IMAGES_S3_HOST, IMAGES_S3_THEMES_HOST } from "korvessa-utilities/constants/images";
import { DEFAULT_PROFILE_IMAGE_URL } from "korvessa-utilities/constants/people";
import { table } from "korvessa-utilities/constants/table";
import { THEMES } from "korvessa-utilities/constants/themes";
import { ICON_FONTS } from "korvessa-vendor/fontawesome-free/files";

/** What all screens load by its address. An entry with a theme is for communities that wear it. */
export const ASSETS = table([
  ...ICON_FONTS.map((src) => ({ src })),
  { src: DEFAULT_PROFILE_IMAGE_URL },
  { src: `${IMAGES_S3_HOST}organizations-profile-default.png` },
  { src: `${IMAGES_S3_HOST}korvessa-logo-sml.svg` },
  { src: `${IMAGES_S3_HOST}loading-light.svg` },
  { src: `${IMAGES_S3_HOST}3wisemonkeys.svg` },
  { src: `${IMAGES_S3_HOST}loading.svg` },
  { src: `${IMAGES_S3_THEMES_HOST}bigbusiness/bg.jpg`, theme: THEMES.BIG_BUSINESS },
  { src: `${IMAGES_S3_THEMES_HOST}bluerock/bg.jpg`, theme: THEMES.BLUE_ROCK },
  { src: `${IMAGES_S3_THEMES_HOST}futuretech/bg.jpg`, theme: THEMES.FUTURE_TECH },
  { src: `${IMAGES_S3_THEMES_HOST}greencon/bg.jpg`, theme: THEMES.GREENCON },
]);
