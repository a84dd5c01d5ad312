import type { CallCallback, CallOptions } from "korvessa-platform/client/calls";
import { ServerConnection } from "korvessa-platform/client/connection";
import type { Replicas } from "korvessa-platform/client/replica";
import { isServer } from "korvessa-platform/environment";

let replicas: Replicas | undefined;
let connection: ServerConnection | undefined;

/** Says where the documents go that the app's connection brings. Called by the browser's entry, before its first use. */
export function useReplicas(given: Replicas): void {
  replicas = given;
}

/** The app's connection to the server that the page came from. It opens when it is first asked for. */
export function defaultConnection(): ServerConnection {
  if (isServer) throw new Error("The server has no connection to itself: its methods are called directly");
  connection ??= new ServerConnection(location.origin, { replicas });
  return connection;
}

export const callServer = (
  name: string,
  params: readonly unknown[],
  options?: CallOptions,
  callback?: CallCallback,
): unknown => defaultConnection().call(name, params, options, callback);

export const callServerAsync = (
  name: string,
  params: readonly unknown[],
  options?: CallOptions,
): Promise<unknown> => defaultConnection().callAsync(name, params, options);
