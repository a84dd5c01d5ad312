import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";

const PLACEHOLDER = "ORGANIZATION";
const HOST_LABEL = /^[a-z\d](?:[a-z\d-]{0,61}[a-z\d])?$/i;

/**
 * Where a system stands that gives every organization a host of its own. The setting says where the organization's id
 * belongs: "https://ORGANIZATION.example.com".
 */
export function organizationHost(system: string, organizationId: string): string {
  if (!HOST_LABEL.test(organizationId))
    throw new ImporterError("Invalid Address", `"${organizationId}" is no organization's id`);
  const address = addressOf(system);
  if (!address.includes(PLACEHOLDER))
    throw new ImporterError("Invalid Address", `The setting public.addresses.${system} lacks ${PLACEHOLDER}`);
  return address.replace(PLACEHOLDER, organizationId);
}
