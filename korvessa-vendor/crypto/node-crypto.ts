import type * as Crypto from "node:crypto";
import { absentOnClient } from "korvessa-vendor/server-only";

/** For modules that both sides load, and that encrypt on their server paths only; the browser gets nothing here. */
export const nodeCrypto: typeof Crypto =
  KORVESSA_SIDE === "server" ? await import("node:crypto") : absentOnClient();
