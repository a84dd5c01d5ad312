import type { WebSocket } from "korvessa-vendor/ws";

const isObject = (value: unknown): value is object => typeof value === "object" && value !== null;

/**
 * Sets the size in bytes of the largest message that a connection takes from now on, unpacked. The library itself knows
 * one size for all connections of a server, from their first message to the last.
 */
export function limitMessages(socket: WebSocket, bytes: number): void {
  const extensions: unknown = Reflect.get(socket, "_extensions");
  const readers = [
    Reflect.get(socket, "_receiver"),
    ...(isObject(extensions) ? Object.values(extensions) : []),
  ];
  for (const reader of readers) if (isObject(reader)) Reflect.set(reader, "_maxPayload", bytes);
}
