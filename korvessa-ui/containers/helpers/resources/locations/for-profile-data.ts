/*
 * Goes from the profile's `locationId` through a subscription to the one location record. While
 * the subscription loads, `onData` is not called, which is what keeps the view waiting; a profile
 * without a location gets an empty answer straight away.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = CommunityProps &
  Readonly<{ profile?: Readonly<{ locationId?: string | null | undefined }> | null | undefined }>;

type Added = Readonly<{ location?: RecordIn<"resources-locations"> | undefined }>;

/** Brings where an organisation is to be found. The view waits for it. */
const forProfileData = () =>
  composeWithTracker(
    ({ profile, communityId }: Needed, onData: OnData<Added>) => {
      const id = profile?.locationId;
      if (!id) return onData(null, {});
      if (subscribe("resources/locations#byId", { id, communityId }).isLoading()) return;
      // Reached only after loading, so an undefined `location` here means that the collection has
      // no such record.
      onData(null, { location: getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS).findOne(id) });
    },
    { propsToWatch: "profile" },
  );

export default forProfileData;
