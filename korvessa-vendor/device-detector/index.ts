import type DeviceDetectorClass from "device-detector-js";
import { absentOnClient } from "korvessa-vendor/server-only";

/** `new DeviceDetector().parse(userAgent)` tells the device, its system and the browser. */
export const DeviceDetector: typeof DeviceDetectorClass =
  KORVESSA_SIDE === "server" ? (await import("device-detector-js")).default : absentOnClient();
