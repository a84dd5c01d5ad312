/*
 * Loads the socket library only where the side is the server, and passes on its classes.
 */
import type * as Ws from "ws";
import { absentOnClient } from "korvessa-vendor/server-only";

const library: typeof Ws = KORVESSA_SIDE === "server" ? await import("ws") : absentOnClient();

export type { ClientOptions, RawData, ServerOptions } from "ws";

/**
 * The constants destructured below are values alone; these aliases let the same names serve as
 * types.
 */
export type WebSocket = Ws.WebSocket;
export type WebSocketServer = Ws.WebSocketServer;
export const { WebSocket, WebSocketServer } = library;
