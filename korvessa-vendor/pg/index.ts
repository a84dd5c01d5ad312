/*
 * Awaits the database driver on the server alone and exports `Client` as type and value under one
 * name.
 */
import type * as Pg from "pg";
import { absentOnClient } from "korvessa-vendor/server-only";

const library: typeof Pg = KORVESSA_SIDE === "server" ? await import("pg") : absentOnClient();

export type Client = Pg.Client;
export type { Connection, Submittable } from "pg";
export const { Client } = library;
