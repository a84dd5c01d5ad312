import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { IMAGES, NATIVE_APPS_BUILD_METADATA } = COLLECTIONS_NAMES;

const FIELDS = {
  communityId: 1,
  appIconId: 1,
  "generalInfo.appName": 1,
  appBundleId: 1,
  appleItunesAppId: 1,
  googlePlayAppId: 1,
} as const;

/**
 * The icon and the name of the event's phone app, and where the stores have it. Nothing else of it, whatever fields are
 * asked for.
 */
publication("nativeApps/buildMetadata#getSpecificMetadataInfo", ({ select }) => {
  const apps = select(NATIVE_APPS_BUILD_METADATA, {});
  return [
    apps.published().map((part) => ({ ...part, fields: FIELDS })),
    select(IMAGES, { _id: { $in: apps.values("appIconId") } }),
  ];
});
