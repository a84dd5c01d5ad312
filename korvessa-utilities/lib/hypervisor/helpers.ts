import { getCollection } from "korvessa-platform/collection/registry";
import { settings } from "korvessa-platform/settings";
import { CLUSTER_DEV1, CLUSTER_STAGING1, CLUSTER_US1 } from "korvessa-utilities/constants/clusters";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const REGISTRY_CLUSTERS: readonly unknown[] = [CLUSTER_US1, CLUSTER_STAGING1, CLUSTER_DEV1];

/** Whether this deployment holds the account registry. */
export const isHypervisor = (): boolean => REGISTRY_CLUSTERS.includes(settings.public["clusterName"]);

/** Those that the registry shall know: all that are open. */
export const findCommunityByAccountId = (accountId: string): string[] =>
  getCollection(COLLECTIONS_NAMES.COMMUNITIES)
    .find({ accountId, disabledAt: null }, { fields: { _id: 1 } })
    .documents()
    .map(({ _id }) => _id);

/** The account of a community, and all communities of that account. */
export function findAllCommunityIds(communityId: string): [accountId: string, communityIds: string[]] {
  const accountId = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)?.accountId;
  if (!accountId) throw new Error(`The community "${communityId}" has no account`);
  return [accountId, findCommunityByAccountId(accountId)];
}

export const getName = (accountId: string): string | undefined =>
  getCollection(COLLECTIONS_NAMES.ACCOUNTS).findOne(accountId)?.companyName;
