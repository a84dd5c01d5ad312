import { isFields } from "korvessa-platform/ejson";
import { requireInUse } from "korvessa-platform/store/move";
import type { SqlStore } from "korvessa-platform/store/sql-store";
import { openStore, slowListener, type Store } from "korvessa-platform/store/store";

/** Where an installation keeps its documents: in a folder, unless a PostgreSQL database is named. */
export type Place = Readonly<{
  /** Also for what are files in any case: uploads, kept mails, error pages. */
  folder: string;
  databaseUrl?: string | undefined;
  /** A standby machine of that database. */
  replicaUrl?: string | undefined;
}>;

/** Opens an embedded store, unless its documents have gone elsewhere. */
export function openInUse(folder: string): Store {
  const store = openStore({ folder });
  try {
    requireInUse(store);
  } catch (error) {
    void store.close();
    throw error;
  }
  return store;
}

/** Opens the data at a place, creating it when it is new. The library for PostgreSQL is loaded only where it is needed. */
export async function openPlace({ folder, databaseUrl, replicaUrl }: Place): Promise<SqlStore> {
  if (databaseUrl === undefined) return openInUse(folder);
  const { PostgresStore } = await import("korvessa-platform/store/postgres/postgres-store");
  return new PostgresStore({ ...slowListener(), folder, databaseUrl, ...(replicaUrl && { replicaUrl }) });
}

/** Opens a place that another process has named as JSON. */
export const openNamedPlace = (place: string | undefined): Promise<SqlStore> => openPlace(readPlace(place));

function readPlace(text = ""): Place {
  const place: unknown = JSON.parse(text);
  const { folder, databaseUrl } = isFields(place) ? place : {};
  if (typeof folder !== "string") throw new Error(`This names no place of documents: ${text}`);
  return { folder, databaseUrl: typeof databaseUrl === "string" ? databaseUrl : undefined };
}
