/*
 * Gives the address of an organization and the headers that its sign-in and its requests share.
 */
import { organizationHost } from "korvessa-importer/server/adapters/common/organization-host";

export const organizationAddress = (organizationId: string): string =>
  organizationHost("memberclicks", organizationId);

export const HEADERS = { Accept: "application/json", "Cache-Control": "no-cache" };
