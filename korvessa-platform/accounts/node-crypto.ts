import type * as Crypto from "node:crypto";
import { absentOnClient } from "korvessa-vendor/server-only";

/** Modules that both sides load use accounts on their server paths; the browser gets nothing here. */
export const nodeCrypto: typeof Crypto =
  KORVESSA_SIDE === "server" ? await import("node:crypto") : absentOnClient();
