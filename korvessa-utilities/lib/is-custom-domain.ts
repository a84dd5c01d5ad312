import { settings } from "korvessa-platform/settings";

/** The host name in a setting that may hold a scheme, a port and a path. */
function hostNameIn(name: "adminHost" | "appHost"): string | undefined {
  const host = settings.public[name];
  if (typeof host !== "string" || host === "") return undefined;
  try {
    return new URL(/^[a-z]+:\/\//i.test(host) ? host : `http://${host.replace(/^\/\//, "")}`).hostname;
  } catch {
    return undefined;
  }
}

/** Whether a host is an account's own domain instead of one below the platform's. */
export default function isCustomDomain(host: string | null | undefined, isAdminHost = false): boolean {
  const own = hostNameIn(isAdminHost ? "adminHost" : "appHost");
  return Boolean(host) && own !== undefined && !host?.includes(own);
}
