import type * as Jsdom from "jsdom";
import { absentOnClient } from "korvessa-vendor/server-only";

const library: typeof Jsdom = KORVESSA_SIDE === "server" ? await import("jsdom") : absentOnClient();

export type JSDOM = Jsdom.JSDOM;
export const { JSDOM } = library;
