/*
 * Turns the playerIds of a profile into the matching device records. It subscribes to them and
 * passes on at once what the collection holds, so the list can be empty or incomplete until the
 * records have arrived.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = Readonly<{
  profile?: Pick<RecordIn<"people-profiles">, "communityId" | "playerIds"> | undefined;
}>;

type Added = Readonly<{ devices: RecordIn<"people-devices">[] }>;

/** Brings the phones to which somebody's push messages go. */
const forDevicesData = () =>
  composeWithTracker(
    ({ profile }: Needed, onData: OnData<Added>) => {
      // No profile means no call of onData, whereas a profile without playerIds is answered with
      // an empty list.
      if (!profile) return;
      const { communityId, playerIds = [] } = profile;
      if (playerIds.length === 0) return onData(null, { devices: [] });
      subscribe("people/devices#byIds", { communityId, playerIds });
      // The selector repeats the terms of the subscription, which keeps out devices that are in
      // the collection for other reasons.
      const selector = { communityId, playerId: { $in: playerIds } };
      onData(null, { devices: getCollection(COLLECTIONS_NAMES.PEOPLE_DEVICES).find(selector).fetch() });
    },
    { propsToWatch: "profile" },
  );

export default forDevicesData;
