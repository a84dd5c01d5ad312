import type { UAParser as Parser } from "ua-parser-js";
import { absentOnClient } from "korvessa-vendor/server-only";

/** `new UAParser(userAgent).getResult()` tells the device, its system and the browser. */
export const UAParser: typeof Parser =
  KORVESSA_SIDE === "server" ? (await import("ua-parser-js")).UAParser : absentOnClient();
