/*
 * Loads the compressor on the server only; in the browser `absentOnClient` supplies the library.
 */
import { absentOnClient } from "korvessa-vendor/server-only";
import type * as Compressor from "./compress";

const library: typeof Compressor = KORVESSA_SIDE === "server" ? await import("./compress") : absentOnClient();

export const { compress } = library;
