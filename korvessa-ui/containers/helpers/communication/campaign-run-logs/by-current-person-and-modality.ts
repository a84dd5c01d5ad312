/*
 * Subscribes to the reader's logs for one modality and, once they are there, reads them from the
 * browser's collection, newest completedAt first. Until then the mapper passes nothing on.
 */
import { userId } from "korvessa-platform/accounts/current-user";
import { getCollection } from "korvessa-platform/collection/registry";
import { DEFAULT_CAMPAIGN_GALLERY_LIMIT } from "korvessa-schema/models/widget-configs/campaigns-gallery";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { getSentStateOfModalities } from "korvessa-utilities/constants/communication/modality";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Needed = Readonly<{
  modality: Parameters<typeof getSentStateOfModalities>[0][number];
  limit?: number | undefined;
}>;

type Added = Readonly<{ campaignRunLogs: RecordIn<"communication-campaignRunLogs">[] }>;

/** Brings the latest that campaigns have sent to the reader in one way, such as by e-mail. */
export const campaignRunLogsByCurrentPersonAndModalityData = () =>
  composeWithTracker(
    ({ modality, limit = DEFAULT_CAMPAIGN_GALLERY_LIMIT }: Needed, onData: OnData<Added>) => {
      // Without a user the view gets an empty list at once and no subscription is made.
      if (!userId()) return onData(null, { campaignRunLogs: [] });
      const terms = { modality, limit };
      if (subscribe("communication/campaignRunLogs#byCurrentPersonAndModality", terms).isLoading()) return;
      // The modality and the limit are applied again here, because the collection may also hold
      // logs that other subscriptions have brought, such as that for a single log.
      const campaignRunLogs = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CAMPAIGN_RUN_LOGS)
        .find(getSentStateOfModalities([modality], true), { sort: { completedAt: -1 }, limit })
        .fetch();
      onData(null, { campaignRunLogs });
    },
    { propsToWatch: ["modality", "limit"] },
    { composerName: "byCurrentPersonAndModalityTrackerMapper" },
  );
