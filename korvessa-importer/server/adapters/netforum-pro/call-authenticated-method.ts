import { recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { callSoap } from "korvessa-importer/server/adapters/common/soap";
import type { SoapAccess } from "korvessa-importer/server/adapters/common/token-header";
import { getAuthenticatedSoapClient } from "korvessa-importer/server/adapters/netforum-pro/get-authenticated-soap-client";
import type { Fields } from "korvessa-platform/ejson";

export { sleep } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";

/** The rows that an operation answers. Every call signs in anew. */
export async function callAuthenticatedMethod(
  operation: string,
  parameters: object,
  settings: SoapAccess,
): Promise<Fields[]> {
  const client = await getAuthenticatedSoapClient(settings);
  const { result } = await callSoap(client, operation, parameters);
  return recordsAt(result, `${operation}Result.Results.Result`);
}
