/*
 * Takes the location id from the meeting, subscribes to that one record and hands on at once what
 * the browser's collection holds. Nothing waits for the subscription, so `location` can be
 * undefined even though the meeting names one.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = CommunityProps &
  Readonly<{ meeting?: Readonly<{ locationId?: string | null | undefined }> | null | undefined }>;

type Added = Readonly<{ location?: RecordIn<"resources-locations"> | undefined }>;

/** Brings where a meeting takes place. */
const forMeetingData = () =>
  composeWithTracker(
    ({ meeting, communityId }: Needed, onData: OnData<Added>) => {
      const id = meeting?.locationId;
      // An empty answer still lets the view be drawn; a bare return would hand it nothing at all.
      if (!id) return onData(null, {});
      subscribe("resources/locations#byId", { id, communityId });
      onData(null, { location: getCollection(COLLECTIONS_NAMES.RESOURCES_LOCATIONS).findOne(id) });
    },
    { propsToWatch: "meeting" },
  );

export default forMeetingData;
