import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { serviceAddress } from "korvessa-utilities/constants/service-address";

/** Where an outside system stands: where the settings say, else where it is known to be. Without a slash at its end. */
export function addressOf(name: string, known = ""): string {
  const address = serviceAddress(name, known);
  if (address === "")
    throw new ImporterError("No Address", `The setting public.addresses.${name} does not say where it is`);
  return address.replace(/\/$/, "");
}
