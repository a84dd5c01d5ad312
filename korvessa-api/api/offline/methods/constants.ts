import { IMAGES_S3_HOST, IMAGES_S3_THEMES_HOST } from "korvessa-utilities/constants/images";
import { DEFAULT_PROFILE_IMAGE_URL } from "korvessa-utilities/constants/people";
import { table } from "korvessa-utilities/constants/table";
import { THEMES } from "korvessa-utilities/constants/themes";

const FONTS = "/packages/korvessa-global-styles/fonts/FontAwesome5152/";

/** What all screens load by its address. An entry with a theme is for communities that wear it. */
export const ASSETS = table([
  { src: `${FONTS}fa-light-300.woff2` },
  { src: `${FONTS}fa-regular-400.woff2` },
  { src: `${FONTS}fa-solid-900.woff2` },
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
