/*
 * Loads the Elasticsearch library on the server only and hands out its client and errors.
 */
import type * as Elasticsearch from "@elastic/elasticsearch";
import { absentOnClient } from "korvessa-vendor/server-only";

const library: typeof Elasticsearch =
  KORVESSA_SIDE === "server" ? await import("@elastic/elasticsearch") : absentOnClient();

export type { estypes } from "@elastic/elasticsearch";
/**
 * The destructuring below yields only a value; this type lets importers also use `Client` in
 * annotations.
 */
export type Client = Elasticsearch.Client;
export const { Client, errors } = library;
