/*
 * Supplies a component with a community's templates for messages that do not recur. It waits for
 * the subscription and for a community's id, then reads the local collection and hands the list
 * on. The id is the one prop watched, so another community leads to a new query.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { communityAware } from "korvessa-ui/composers/community-aware";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { compose } from "korvessa-ui/util/compose/composer";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

const { COMMUNICATION_CAMPAIGNS } = COLLECTIONS_NAMES;

type Templates = Readonly<{ campaignTemplates: RecordIn<typeof COMMUNICATION_CAMPAIGNS>[] }>;

/**
 * The fixed part of the query. The community's id joins it at each read.
 */
const CHOSEN = { status: "template", isRecurring: false, isSystem: false } as const;
/**
 * Other fields of a template are not asked for, so a component that needs one has to have it added
 * here.
 */
const FIELDS = { fields: { _id: 1, name: 1, schedule: 1, isSystem: 1 } } as const;

/** Brings the templates from which an administrator writes a message. */
export const withCampaignTemplates = compose(
  communityAware({ callerName: "CampaignTemplates" }),
  composeWithTracker(
    ({ communityId }: CommunityProps, onData: OnData<Templates>) => {
      // Both returns leave onData uncalled, so no list, not even an empty one, is reported too
      // early.
      if (subscribe("communication/templates#nonRecurring", {}).isLoading()) return;
      if (!communityId) return;
      const terms = { ...CHOSEN, communityId };
      const templates = getCollection(COMMUNICATION_CAMPAIGNS).findBy("recurring", terms, FIELDS);
      onData(null, { campaignTemplates: templates.fetch() });
    },
    { propsToWatch: ["communityId"] },
    { composerName: "campaignTemplates" },
  ),
);

export default withCampaignTemplates;
