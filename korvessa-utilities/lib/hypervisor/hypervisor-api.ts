import { isServer } from "korvessa-platform/environment";
import { outbox } from "korvessa-platform/jobs/outbox";
import { settings } from "korvessa-platform/settings";
import { _console } from "korvessa-utilities/common/console";
import { logZEMLO } from "korvessa-utilities/common/logs/zemlo";
import { accountRegistry, callService } from "korvessa-utilities/lib/ddp/remote/remote-call";
import {
  findAllCommunityIds,
  findCommunityByAccountId,
  getName,
} from "korvessa-utilities/lib/hypervisor/helpers";

/** The central registry knows every account and its communities, in whichever cluster they are. */

/** An installation without the registry's address has none. */
function isReached(): boolean {
  if (!isServer || !accountRegistry.url) return false;
  if (!settings.public["disableHypervisorApiCalls"]) return true;
  _console.warn(
    'Hypervisor API calls are disabled. If you want to enable then set the "public.disableHypervisorApiCalls" settings option to false.',
  );
  return false;
}

/** Asks the registry and waits for its answer; null where it is not to be asked. */
export async function remoteApiCallSync(methodName: string, args: object = {}): Promise<unknown> {
  if (!isReached()) return null;
  logZEMLO("[hypervisor] Remote API Call - start", { args: [methodName, args] });
  const result = await callService(methodName, args, accountRegistry);
  logZEMLO("[hypervisor] Remote API Call - end", { result });
  return result;
}

const TELL = "TELL_ACCOUNT_REGISTRY";

outbox.define(TELL, {
  run: ({ methodName, args }) => remoteApiCallSync(String(methodName), Object(args)),
});

/**
 * Tells the registry what the running transaction has changed. The call in which that happens waits for the
 * registry and fails when it refuses; a restart tells what is still to be told.
 */
function tell(methodName: string, args: object): void {
  if (isReached()) outbox.add(TELL, { methodName, args });
}

export const createAccount = (accountId: string): void =>
  tell("korvessa/accounts#create", {
    accountId,
    communityIds: findCommunityByAccountId(accountId),
    clusterName: settings.public["clusterName"],
    name: getName(accountId),
  });

const update = (accountId: string, communityIds: readonly string[]): void =>
  tell("korvessa/accounts#update", { accountId, communityIds, name: getName(accountId) });

export const updateAccount = (accountId: string): void =>
  update(accountId, findCommunityByAccountId(accountId));

export const getAccount = (accountId: string): Promise<unknown> =>
  remoteApiCallSync("korvessa/accounts#get", { accountId });

export const removeAccount = (accountId: string): void => tell("korvessa/accounts#remove", { accountId });

/** Called when the community is there. */
export const addCommunity = (communityId: string): void => update(...findAllCommunityIds(communityId));

/** Called while the community is still there. */
export function removeCommunity(communityId: string): void {
  const [accountId, communityIds] = findAllCommunityIds(communityId);
  update(
    accountId,
    communityIds.filter((id) => id !== communityId),
  );
}
