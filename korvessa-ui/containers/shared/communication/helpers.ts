/*
 * Reads the name and icon of a community's app out of the browser's collections, while a
 * subscription asks for the records behind them.
 */
import { findCollection } from "korvessa-platform/collection/registry";
import useTracker from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

const { IMAGES, NATIVE_APPS_BUILD_METADATA } = COLLECTIONS_NAMES;

export type NativeAppIdentity = Readonly<{
  isLoading: boolean;
  appIconUrl: string | undefined;
  appName: string | undefined;
}>;

/** How a phone calls the community's app. Both stay empty for a community that has none. */
export const useNativeAppIconAndName = (communityId: string | undefined): NativeAppIdentity =>
  useTracker(() => {
    // The two fields that are read from the app's record below; keep both places in step.
    const wanted = ["appIconId", "generalInfo.appName"];
    const isLoading = !subscribe("nativeApps/buildMetadata#getSpecificMetadataInfo", wanted).ready();
    const app = findCollection(NATIVE_APPS_BUILD_METADATA)?.findOne({ communityId });
    // The record holds just the icon's id, so its address takes a second lookup. If either record
    // is absent, the address is undefined.
    const icon = app?.appIconId ? findCollection(IMAGES)?.findOne(app.appIconId) : undefined;
    return { isLoading, appIconUrl: icon?.url, appName: app?.generalInfo?.appName };
  }, [communityId]);
