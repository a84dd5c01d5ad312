import { untilServed } from "korvessa-importer/server/adapters/common/patience";
import { LARGEST_ANSWER, PATIENCE } from "korvessa-importer/server/adapters/common/request-limits";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { callOperation } from "korvessa-utilities/common/operation";
import { type Client, createClientAsync } from "korvessa-vendor/soap";

const LIMITS = { timeout: PATIENCE, maxContentLength: LARGEST_ANSWER };

/** The library's errors carry the whole request, and with it passwords: only what they say goes on. */
async function told<Result>(wsdl: string, ask: () => Promise<Result>): Promise<Result> {
  try {
    return await untilServed(URL.canParse(wsdl) ? new URL(wsdl).host : "The service", ask);
  } catch (error) {
    throw new ImporterError(error instanceof Error ? error.message : String(error));
  }
}

/** A client of the service that is described at this address. */
export const openSoap = (wsdl: string): Promise<Client> =>
  told(wsdl, () => createClientAsync(wsdl, { wsdl_options: LIMITS }));

/** What the service answers, and the header of its answer. */
export async function callSoap(
  client: Client,
  operation: string,
  argument: object,
): Promise<Readonly<{ result: unknown; header: unknown }>> {
  const answer = await told(client.wsdl.uri, () =>
    Promise.resolve(callOperation(client, `${operation}Async`, argument, LIMITS)),
  );
  const [result, , header] = Array.isArray(answer) ? answer : [];
  return { result, header };
}
