import { isSignedInElsewhere } from "korvessa-api/utils/access/callers";
import { isKeptFrom } from "korvessa-api/utils/access/kept-for-owner";
import { SharedAnswer } from "korvessa-api/utils/access/shared-answer";
import { signInOf } from "korvessa-platform/accounts/sessions";
import { getCollection } from "korvessa-platform/collection/registry";
import { isFields } from "korvessa-platform/ejson";
import type { Caller } from "korvessa-platform/methods/invocation";
import type { Scope } from "korvessa-utilities/common/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { HostedConnection } from "korvessa-utilities/lib/ddp/connection-helpers";
import scopeOfConnection from "./helpers/connection/connection";
import { requireOrThrowNotFoundError } from "./helpers/connection/strategies/helpers";

const textIn = (given: unknown, name: keyof Scope): string | undefined => {
  const value = isFields(given) ? given[name] : undefined;
  return typeof value === "string" && value !== "" ? value : undefined;
};

/** What a client names. Whatever is no text is no id. */
export const scopeIn = (given: unknown): Scope => ({
  accountId: textIn(given, "accountId"),
  communityId: textIn(given, "communityId"),
  siteId: textIn(given, "siteId"),
});

/** The stored part of the answer, which all subscribers of an event share. */
const places = new SharedAnswer(
  ({ named, own }: Readonly<Record<"named" | "own", Scope>>): Scope | undefined => {
    const communityId = named.communityId ?? own.communityId;
    const [community] = getCollection(COLLECTIONS_NAMES.COMMUNITIES)
      .find(communityId ?? "", { fields: { accountId: 1 } })
      .documents();
    if (!communityId || !community) return undefined;
    const isOwnSite = named.siteId && isSiteOf(named.siteId, communityId);
    return {
      communityId,
      accountId: textIn(community, "accountId"),
      siteId: isOwnSite ? named.siteId : own.communityId === communityId ? own.siteId : undefined,
    };
  },
);

/**
 * The scope of a call or subscription, on the server. The client may choose the community, else it is that of the
 * host; the account and the site are the community's own, whatever the client says.
 */
export function resolveScope(given: unknown, connection: HostedConnection | null | undefined): Scope {
  const named = scopeIn(given);
  const own = named.communityId && named.siteId ? {} : scopeOfConnection(connection);
  const communityId = named.communityId ?? own.communityId;
  if (!communityId) return { accountId: named.accountId };
  const place = places.of({ named, own });
  requireOrThrowNotFoundError(place, "No community could be found by its id", { communityId });
  return place;
}

/**
 * The scope in which somebody calls or subscribes. From here on, whoever has signed in for another event alone is a
 * visitor, and so is who has not shown that what they have here is theirs.
 */
export function enterScope(caller: Caller, given: unknown): Scope {
  const scope = resolveScope(given, caller.connection);
  const { userId, connection } = caller;
  if (
    isSignedInElsewhere(caller, scope.communityId) ||
    isKeptFrom(userId, scope.communityId, () => signInOf(connection))
  )
    caller.userId = null;
  return scope;
}

const isSiteOf = (siteId: string, communityId: string): boolean =>
  getCollection(COLLECTIONS_NAMES.SITES).find({ _id: siteId, communityId }).count() > 0;
