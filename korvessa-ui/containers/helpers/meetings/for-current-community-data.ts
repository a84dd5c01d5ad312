/*
 * Subscribes to a single meeting of the current community and, once it has loaded, gives one from
 * the browser's collection as `meeting`. It suits views that need some meeting to show, whichever
 * it is.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

/**
 * `meeting` is undefined when loading is over and there is none, so views must allow for that.
 */
type Added = Readonly<{ meeting: RecordIn<"meetings"> | undefined }>;

/** Brings any meeting of the community, as an example. */
const forCurrentCommunityData = () =>
  composeWithTracker(
    ({ communityId }: CommunityProps, onData: OnData<Added>) => {
      // Nothing is given until loading is over, so an undefined `meeting` does not just mean that
      // it is still on its way.
      if (subscribe("meetings/meetings#byCurrentCommunity", { limit: 1, communityId }).isLoading()) return;
      onData(null, { meeting: getCollection(COLLECTIONS_NAMES.MEETINGS).findOne({}) });
    },
    { propsToWatch: "communityId" },
  );

export default forCurrentCommunityData;
