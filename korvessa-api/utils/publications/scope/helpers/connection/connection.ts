import { findCollection } from "korvessa-platform/collection/registry";
import type { Scope } from "korvessa-utilities/common/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { HostedConnection } from "korvessa-utilities/lib/ddp/connection-helpers";
import { getScopeFromReduxStoreOrNull } from "korvessa-utilities/lib/scope/client-scope";
import findScopeByHost from "./strategies/host";

/**
 * Where a connection belongs. The host is looked up each time, since a community's may change while a client is
 * connected. A browser that runs a method ahead already knows its scope.
 */
export default function scopeOfConnection(connection: HostedConnection | null | undefined): Scope {
  if (KORVESSA_SIDE === "client") return getScopeFromReduxStoreOrNull() ?? {};
  return findCollection(COLLECTIONS_NAMES.COMMUNITIES) ? findScopeByHost(connection) : {};
}
