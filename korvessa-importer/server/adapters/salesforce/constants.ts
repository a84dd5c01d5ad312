import { setting, settings } from "korvessa-platform/settings";
import { secretSetting } from "korvessa-utilities/common/secrets";

/** Where the admin site is sent back to after the sign-in. */
export const SALESFORCE_TOKEN_ENDPOINT = "salesforce-token";

const textSetting = (path: string): string => {
  const value = setting(path, settings.public);
  return typeof value === "string" ? value : "";
};

export const SALESFORCE_REDIRECT_URL = `https://${textSetting("adminHost").replace(/^https?:\/\//, "")}/${SALESFORCE_TOKEN_ENDPOINT}`;

/** The connected app by which Salesforce knows this installation. */
export const consumer = (): Readonly<{ client_id: string; client_secret: string }> => ({
  client_id: textSetting("apiKeys.salesforce.consumerKey"),
  client_secret: secretSetting("apiKeys.salesforce.consumerSecret") ?? "",
});

/** The version of the service's interface that all requests speak. */
export const REST_PATH = "/services/data/v26.0";
