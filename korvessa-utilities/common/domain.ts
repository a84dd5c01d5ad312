import { settings } from "korvessa-platform/settings";

const appHost = settings.public["appHost"];

/** The host name of the public setting `appHost`, which may hold a scheme and a port. */
const hostName =
  typeof appHost === "string" ? (/^(?:[a-z]+:\/\/)?([^/:]+)/i.exec(appHost)?.[1] ?? appHost) : "localhost";

export const getCommunityDomain = (subdomain: string): string => `${subdomain}.${hostName}`;
export const getAdminCommunityDomain = (subdomain: string): string => `${subdomain}.admin.${hostName}`;
