import type { Community } from "korvessa-ui/contexts/community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { adds } from "korvessa-ui/util/compose/composer";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

/** Brings what the stores know of an event's phone app, for `getBuildMetaData`. Answers whether it has come. */
export const bringNativeApp = (communityId: string): boolean =>
  subscribe("nativeApps/buildMetadata#getSpecificMetadataInfo", { communityId }).ready();

/** Does so for the page's event. The view does not wait for it. */
export const withNativeApp = adds(
  "withNativeApp",
  ({ community: { _id } }: Readonly<{ community: Pick<Community, "_id"> }>) => ({
    isNativeAppKnown: useTracker(() => bringNativeApp(_id), [_id]),
  }),
);
