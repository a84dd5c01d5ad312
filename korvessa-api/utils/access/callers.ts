import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import type { Caller, Connection } from "korvessa-platform/methods/invocation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PERMISSION_DENIED_ERROR } from "korvessa-utilities/constants/errors";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { isApi, isApp } from "korvessa-utilities/lib/app/is-app";
import { isSupervisor } from "korvessa-utilities/lib/supervisor/is-supervisor";

/** A process that other servers call. One of which the settings say nothing is for the same people as the app. */
export const isApiServer = isApi && !isApp && !isAdmin && !isSupervisor;

/** The process of those who look after the whole platform. */
export const isSupervisorServer = isSupervisor && !isApp && !isAdmin;

/** The connections of other servers that have shown the secret key. */
const trusted = new WeakSet<Connection>();

export const trust = (connection: Connection): void => void trusted.add(connection);

/** Whether somebody has signed in for another event alone. In this one they are a visitor. */
export const isSignedInElsewhere = (
  { realm }: Pick<Caller, "realm">,
  communityId: string | null | undefined,
): boolean => realm !== undefined && realm !== communityId;

const isSupervisorUser = (userId: string | null): boolean =>
  userId !== null &&
  getCollection(COLLECTIONS_NAMES.USERS)
    .find({ _id: userId, isSupervisor: true, removedAt: null }, { fields: { _id: 1 }, limit: 1 })
    .documents().length > 0;

/** Whether this process is there for somebody at all, whatever they ask. */
export function isServed({ userId, connection, realm }: Caller): boolean {
  if (isApiServer) return connection !== null && trusted.has(connection);
  return !isSupervisorServer || (realm === undefined && isSupervisorUser(userId));
}

export function requireServed(caller: Caller): void {
  if (!isServed(caller)) throw new MethodError(PERMISSION_DENIED_ERROR, "This server is not for you.");
}
