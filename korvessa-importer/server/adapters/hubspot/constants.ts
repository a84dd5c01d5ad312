import { setting, settings } from "korvessa-platform/settings";

/** Where the admin site is sent back to after the sign-in. */
export const HUBSPOT_TOKEN_ENDPOINT = "hubspot-token";
/** Where the service tells of changes. */
export const HUBSPOT_WEBHOOK_ENDPOINT = "hubspot-webhook";

const adminHost = setting("adminHost", settings.public);
const host = typeof adminHost === "string" ? adminHost.replace(/^https?:\/\//, "") : "";
export const HUBSPOT_REDIRECT_URL = `https://${host}/${HUBSPOT_TOKEN_ENDPOINT}`;

/** What the service calls the operators of its searches. */
export const HUBSPOT_OPERATORS = {
  EQUALS: "EQ",
  CONTAINS: "CONTAINS_TOKEN",
  EXISTS: "HAS_PROPERTY",
} as const;
