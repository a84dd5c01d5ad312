import { getCollection } from "korvessa-platform/collection/registry";
import { eachInBatches, inBatches } from "korvessa-platform/store/batches";
import { currentStore } from "korvessa-platform/store/current";
import type Campaign from "korvessa-collections/models/communication/campaign";
import type CampaignRun from "korvessa-collections/models/communication/campaign-run";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { COMMUNICATION_CAMPAIGN_RUN_LOGS, FILTERS, PEOPLE, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** The profiles that a saved filter finds, hidden people included. */
function findFiltered(filterId: string, communityId: string): string[] {
  const filter = getCollection(FILTERS).findOne({ _id: filterId, communityId });
  if (!filter) throw new Error(`The filter ${filterId} that chooses the audience is gone`);
  return getCollection(PEOPLE_PROFILES)
    .findBy(
      "search",
      { communityId, searchBy: filter.toSearchBy() },
      { disablePermissionCheck: true, fields: { _id: 1 } },
    )
    .map(({ _id }) => _id);
}

/** The user's profile in the community. Nobody else hears from a community than those who take part. */
function findProfile(userId: string, communityId: string): string | undefined {
  const person = getCollection(PEOPLE).findOne({ userId }, { fields: { _id: 1 } });
  return person?.profileFor(communityId, { _id: 1 })?._id;
}

/**
 * Opens a log for each reader of a run, which then says what has become of their copy. It does nothing for those who
 * have one, so it may begin again after a stop. Answers how many readers there are.
 */
export async function addressAudience(campaign: Campaign, run: CampaignRun): Promise<number> {
  const { communityId, everyone, filterId, audienceList } = campaign;
  const campaignRunId = run._id;
  const store = currentStore();
  const logs = getCollection(COMMUNICATION_CAMPAIGN_RUN_LOGS);
  const address = (profileId: string | undefined): void => {
    if (profileId && logs.find({ campaignRunId, communityId, profileId }).count() === 0)
      logs.insert({ campaignRunId, communityId, profileId }, { pushToRedis: false });
  };
  const everybody = { communityId, removedAt: null };
  if (everyone) await eachInBatches(store, PEOPLE_PROFILES, everybody, ({ _id }) => address(_id));
  else if (audienceList)
    await inBatches(store, audienceList, (userId) => address(findProfile(userId, communityId)));
  else if (filterId) await inBatches(store, findFiltered(filterId, communityId), address);
  return logs.find({ campaignRunId, communityId }).count();
}
