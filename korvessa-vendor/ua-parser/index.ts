import type { UAParser as Parser } from "ua-parser-js";
import { absentOnClient } from "korvessa-vendor/server-only";

/** `new DeviceDetector(userAgent).getResult()` tells the device, its system and the browser. */
export const DeviceDetector: typeof Parser =
  KORVESSA_SIDE === "server" ? (await import("ua-parser-js")).UAParser : absentOnClient();
