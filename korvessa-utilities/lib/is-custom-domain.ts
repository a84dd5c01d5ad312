import { settings } from "korvessa-platform/settings";
import { hostNameOf } from "korvessa-utilities/lib/host-name";

const nameIn = (host: unknown): string | undefined =>
  typeof host === "string" && host !== "" ? hostNameOf(host) : undefined;

const appHost = nameIn(settings.public["appHost"]);
const adminHost = nameIn(settings.public["adminHost"]);

/** Whether a host is an account's own domain instead of one below the platform's. */
export default function isCustomDomain(host: string | null | undefined, isAdminHost = false): boolean {
  const own = isAdminHost ? adminHost : appHost;
  if (!host || own === undefined) return false;
  const name = hostNameOf(host);
  return name !== own && !name?.endsWith(`.${own}`);
}
