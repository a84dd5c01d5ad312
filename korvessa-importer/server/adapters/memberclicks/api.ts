import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";

const PLACEHOLDER = "ORGANIZATION";
const HOST_LABEL = /^[a-z\d](?:[a-z\d-]{0,61}[a-z\d])?$/i;

/** Every organization has a host of its own. The setting says where its id stands: "https://ORGANIZATION.example.com". */
export function organizationAddress(organizationId: string): string {
  if (!HOST_LABEL.test(organizationId))
    throw new ImporterError("Invalid Address", `"${organizationId}" is no organization's id`);
  const address = addressOf("memberclicks");
  if (!address.includes(PLACEHOLDER))
    throw new ImporterError(
      "Invalid Address",
      `The setting public.addresses.memberclicks lacks ${PLACEHOLDER}`,
    );
  return address.replace(PLACEHOLDER, organizationId);
}

export const HEADERS = { Accept: "application/json", "Cache-Control": "no-cache" };
