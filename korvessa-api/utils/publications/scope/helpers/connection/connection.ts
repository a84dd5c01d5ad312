import { SharedAnswer } from "korvessa-api/utils/access/shared-answer";
import { findCollection } from "korvessa-platform/collection/registry";
import type { Scope } from "korvessa-utilities/common/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { getHostFromConnection, type HostedConnection } from "korvessa-utilities/lib/ddp/connection-helpers";
import { getScopeFromReduxStoreOrNull } from "korvessa-utilities/lib/scope/client-scope";
import findScopeByHost from "./strategies/host";

/** All clients of an event come through the same host, and hear of it when the host leads elsewhere. */
const byHost = new SharedAnswer((host: string) => findScopeByHost({ httpHeaders: { host } }));

/** Where a connection belongs. A browser that runs a method ahead already knows its scope. */
export default function scopeOfConnection(connection: HostedConnection | null | undefined): Scope {
  if (KORVESSA_SIDE === "client") return getScopeFromReduxStoreOrNull() ?? {};
  const host = findCollection(COLLECTIONS_NAMES.COMMUNITIES) && getHostFromConnection(connection);
  return host ? byHost.of(host) : {};
}
