/*
 * Runs one statement against the service and gives its rows as plain fields. executeQuery opens a
 * newly signed client for each statement, turns a reported failure into an error and leaves the
 * rest to dataResultValue, which sorts the rows and strips what only served the transport. A text
 * that goes into a statement passes through literal first, which doubles its quotes.
 */
import { ensureArray, recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { callSoap } from "korvessa-importer/server/adapters/common/soap";
import {
  createMembersuiteSoap,
  type MembersuiteAccess,
} from "korvessa-importer/server/adapters/membersuite/create-membersuite-soap";
import { errorMembersuite } from "korvessa-importer/server/adapters/membersuite/membersuite-log";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import { memberOf } from "korvessa-utilities/common/operation";
import { omit, sortBy } from "korvessa-vendor/lodash";

/** A text as it stands in a query. */
export const literal = (text: string): string => `'${text.replaceAll("'", "''")}'`;

/** The rows of a result in their order, which the data set need not keep. */
export const dataResultValue = (resultValue: unknown): Fields[] =>
  sortBy(recordsAt(resultValue, "SearchResult.Table.diffgram.NewDataSet.Table"), ({ ROW_NUMBER }) =>
    Number(ROW_NUMBER),
  ).map((row) => omit(row, "attributes", "ROW_NUMBER"));

export async function executeQuery({
  dataFeedSettings,
  query,
}: Readonly<{ dataFeedSettings: MembersuiteAccess; query: string }>): Promise<Fields[]> {
  const client = await createMembersuiteSoap(dataFeedSettings);
  const { result } = await callSoap(client, "ExecuteMSQL", { msqlStatement: query });
  const answer = memberOf(result, "ExecuteMSQLResult");
  // One Errors element can hold several ConciergeError records, so they are flattened into a
  // single list of messages.
  const errors = ensureArray<unknown>(memberOf(answer, "Errors"))
    .flatMap((error) => recordsAt(error, "ConciergeError"))
    .map(({ Message }) => Message);
  // Either sign is enough: messages without Success, or a false Success without messages. String
  // makes the text and the boolean count alike.
  if (errors.length > 0 || String(memberOf(answer, "Success")) === "false") {
    const message = `Error fetching Concierge API. Errors from Concierge: ${errors.join(" ")}`;
    errorMembersuite(message);
    throw new ImporterError(message);
  }
  const resultValue = memberOf(answer, "ResultValue");
  // A missing result passes as long as Success is there. With both missing, the answer must not be
  // taken for an empty list of rows.
  if (resultValue === undefined && memberOf(answer, "Success") === undefined)
    throw new ImporterError(
      "Unreadable Answer",
      "The answer neither holds a result nor says whether there is one",
    );
  return dataResultValue(resultValue);
}
