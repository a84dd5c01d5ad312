/*
 * Reads the paged lists of the Experient service. A `List` describes what differs between
 * registrants and demographics, so one reader serves both: `readList` gets and checks a single
 * page, and `allPagesReader` goes through all of them with the token that the caller took from the
 * first.
 */
import { recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { callSoap } from "korvessa-importer/server/adapters/common/soap";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import type { Client } from "korvessa-vendor/soap";

type Access = Readonly<{
  xml2json: (xml: string) => unknown;
  client: Client;
  showCode: string;
  username: string;
  password: string;
  pageToken: string;
}>;
type Page = Access & Readonly<{ currentPage: number }>;
type AllPages = Access & Readonly<{ totalPages: number }>;

/**
 * `says` is the word for the list in error messages; the other three are names in the service's
 * own answers and operations.
 */
export type List = Readonly<{ operation: string; element: string; item: string; says: string }>;

export const REGISTRANTS: List = {
  operation: "PullRegistrantList",
  element: "RegistrantList",
  item: "Registrant",
  says: "registrants",
};
export const DEMOGRAPHICS: List = {
  operation: "PullDemographicsLookupList",
  element: "DemographicsLookupList",
  item: "DemographicsLookup",
  says: "demographics",
};

/** A page as the service gives it, with what it says of the whole list. */
export async function readList(
  { operation, element, says }: List,
  { xml2json, client, currentPage, ...access }: Page,
): Promise<unknown> {
  // What is left in `access` after the reader and the client are taken out goes to the service as
  // parameters: show code, user, password and page token.
  const { result } = await callSoap(client, operation, { ...access, currentPage });
  const list = memberOf(xml2json(textOf(result, `${operation}Result`) ?? ""), element);
  // Checked before the items are used, since a page can hold an error and items together.
  const error = textOf(memberOf(list, "Errors"), "_text");
  if (error) throw new ImporterError(`Failed to get ${says} page ${currentPage}. Error "${error}"`);
  // A list element without items passes; only its absence is an error.
  if (list === undefined) throw new ImporterError("Unreadable Answer", `It holds no ${element}`);
  return list;
}

const allPagesReader =
  (list: List) =>
  async ({ totalPages, ...access }: AllPages): Promise<Fields[]> => {
    const items: Fields[] = [];
    // Pages are read one after another and at least one is asked for. A page that fails rejects
    // the whole read, so no caller gets a partial list.
    for (let currentPage = 1; currentPage <= Math.max(totalPages, 1); currentPage++)
      items.push(...recordsAt(await readList(list, { ...access, currentPage }), list.item));
    return items;
  };

export const readAllRegistrants = allPagesReader(REGISTRANTS);
export const readAllDemographics = allPagesReader(DEMOGRAPHICS);
