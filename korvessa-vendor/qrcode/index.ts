/*
 * Awaits the whole library on the server alone; `in-page.ts` exports `toString` without that
 * condition.
 */
import type * as QrCode from "qrcode";
import { absentOnClient } from "korvessa-vendor/server-only";

const library: typeof QrCode = KORVESSA_SIDE === "server" ? await import("qrcode") : absentOnClient();

export const { toBuffer, toDataURL, toString } = library;
