/*
 * Awaits the library on the server alone and hands out three of its functions by name; elsewhere
 * `absentOnClient` supplies the value.
 */
import type * as IconvLite from "iconv-lite";
import { absentOnClient } from "korvessa-vendor/server-only";

const library: typeof IconvLite = KORVESSA_SIDE === "server" ? await import("iconv-lite") : absentOnClient();

export const { decode, encode, encodingExists } = library;
