import { table } from "./table";

/** The fields of a community that its installable web app is made of. */
export const COMMUNITY_FIELDS_PWA = table([
  "name",
  "description",
  "theme",
  "globalStyleSettingId",
  "faviconImageId",
  "nativeIconId",
]);
