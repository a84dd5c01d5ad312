import { isServer } from "korvessa-platform/environment";
import { setting } from "korvessa-platform/settings";

type Parameters = Readonly<{
  /** Which kind of phone app asks. These two do not become a part of the address. */
  cordova?: boolean;
  android?: boolean;
  [name: string]: string | boolean | undefined;
}>;

/** From an Android emulator the machine on which it runs has this name. */
const HOST_OF_EMULATOR = "10.0.2.2";

/** The host of a request says nothing about where providers may answer. */
export const shouldUseRootUrlFromRequest = (): boolean => false;

function applicationRoot(): string {
  const root = setting("public.appHost");
  if (typeof root === "string") return root;
  if (isServer) throw new Error("Without the setting public.appHost providers have no address to answer to");
  return location.origin;
}

function phoneRoot(isAndroid: boolean | undefined): string {
  const root = new URL(process.env["MOBILE_ROOT_URL"] || applicationRoot());
  if (isAndroid && root.hostname === "localhost") root.hostname = HOST_OF_EMULATOR;
  return root.href;
}

/**
 * The address to which a service answers after a sign-in. The same on both sides, since a provider compares it with the
 * one to which it has answered.
 */
export function _redirectUri(
  serviceName: string,
  config: Readonly<{ rootUrl?: string | null | undefined }> = {},
  { cordova, android, ...parameters }: Parameters = {},
  { rootUrl }: Readonly<{ rootUrl?: string }> = {},
  rootUrlOfRequest?: string,
): string {
  const root =
    rootUrl ??
    (isServer && cordova ? phoneRoot(android) : undefined) ??
    (config.rootUrl || undefined) ??
    (shouldUseRootUrlFromRequest() ? rootUrlOfRequest : undefined) ??
    applicationRoot();
  const given = Object.entries(parameters).filter(([, value]) => value !== undefined);
  const query = new URLSearchParams(given.map(([name, value]) => [name, String(value)])).toString();
  return `${root.replace(/\/+$/, "")}/_oauth/${serviceName}${query && `?${query}`}`;
}
