import { setting, settings } from "korvessa-platform/settings";
import { secretSetting } from "korvessa-utilities/common/secrets";
import { isDevelopment, isStaging } from "korvessa-utilities/constants/environments";

const textSetting = (path: string, from?: Parameters<typeof setting>[1]): string => {
  const value = setting(path, from);
  return typeof value === "string" ? value : "";
};

/** Where the admin site is sent back to after the sign-in. */
export const MICROSOFT_TOKEN_ENDPOINT = "microsoft-token";

/** The app registration knows one host for each environment that is not the real one. */
const host =
  ((isStaging() || isDevelopment()) && textSetting("apiKeys.microsoft.redirectHost")) ||
  textSetting("adminHost", settings.public);
export const MICROSOFT_REDIRECT_URL = `https://${host.replace(/^https?:\/\//, "")}/${MICROSOFT_TOKEN_ENDPOINT}`;

export const MICROSOFT_CLIENT_ID = textSetting("apiKeys.microsoft.clientId");
export const MICROSOFT_CLIENT_SECRET = secretSetting("apiKeys.microsoft.clientSecret") ?? "";
