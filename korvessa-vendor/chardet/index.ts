import type * as Chardet from "chardet";
import { absentOnClient } from "korvessa-vendor/server-only";

const library: typeof Chardet = KORVESSA_SIDE === "server" ? await import("chardet") : absentOnClient();

export const { analyse, detect } = library;
