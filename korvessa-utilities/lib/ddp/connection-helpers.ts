import { isServer } from "korvessa-platform/environment";

/** A connection as far as it says through which host the client came. */
export type HostedConnection = Readonly<{ httpHeaders?: Readonly<{ host?: string | undefined }> }>;

/** The host through which a client reached this server, as "//host:port"; in the browser that of the page. */
export function getHostFromConnection(connection: HostedConnection | null = {}): string | null {
  const host = isServer ? connection?.httpHeaders?.host : window.location.host;
  if (!host) return null;
  return host.includes("//") ? host : `//${host}`;
}
