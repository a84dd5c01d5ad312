import { recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { settingsError } from "korvessa-importer/server/adapters/common/data-fetcher";
import type { Fields } from "korvessa-platform/ejson";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

/** Administrators enter the key as a token; older feeds have it as a key. */
export const keySettings = schema({ apiKey: text, apiToken: text });

export function apiKeyOf({ apiKey, apiToken }: (typeof keySettings)["document"]): string {
  const key = apiKey || apiToken;
  if (!key) throw settingsError([{ name: "apiKey", type: "required" }]);
  return key;
}

/** What a field says, be it a text or a number; an empty text when it says nothing. */
export function textIn(record: Readonly<Fields>, field: string): string {
  const value = record[field];
  return typeof value === "string" || typeof value === "number" ? String(value) : "";
}

export const presentersOf = (presentation: Readonly<Fields>): Fields[] =>
  recordsAt(presentation, "Presenters");

export const emailsOf = (presenters: readonly Readonly<Fields>[]): string =>
  presenters.map((presenter) => presenter["PresenterEmail"]).join(",");
