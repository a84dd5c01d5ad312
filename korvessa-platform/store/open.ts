import { isFields } from "korvessa-platform/ejson";
import type { SqlStore } from "korvessa-platform/store/sql-store";
import { openStore, slowListener } from "korvessa-platform/store/store";

/** Where an installation keeps its documents: in a folder, unless a PostgreSQL database is named. */
export type Place = Readonly<{
  /** Also for what are files in any case: uploads, kept mails, error pages. */
  folder: string;
  databaseUrl?: string | undefined;
  /** A standby machine of that database. */
  replicaUrl?: string | undefined;
}>;

/** Opens the data at a place, creating it when it is new. The library for PostgreSQL is loaded only where it is needed. */
export async function openPlace({ folder, databaseUrl, replicaUrl }: Place): Promise<SqlStore> {
  if (databaseUrl === undefined) return openStore({ folder });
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
