/*
 * Builds PostgreSQL conditions in which a whole list travels as one array text, so the statement
 * stays the same for any number of values.
 */
import type { Dialect } from "korvessa-platform/store/dialect";
import { TEXTS, arrayText, pack, packElement, packId } from "korvessa-platform/store/postgres/keys";

/** What PostgreSQL says. Lists and texts are indexed in columns of the documents' own table. */
export const postgres: Dialect = {
  id: packId,
  key: pack,
  // The first value decides the cast for the whole list.
  among: (column, values) => ({
    sql: `${column} = ANY(?::${typeof values[0] === "string" ? "text" : "bytea"}[])`,
    values: [arrayText(values)],
  }),
  listed: (column, keys) => ({ sql: `${column} && ?::bytea[]`, values: [arrayText(keys.map(packElement))] }),
  withTrigrams: (column, trigrams) => ({ sql: `${column} @> ?::text[]`, values: [arrayText(trigrams)] }),
  contains: "strpos(document, ?) > 0",
  texts: TEXTS,
  odd: "'\\xff'::bytea",
  up: " NULLS FIRST",
  down: " DESC NULLS LAST",
  // Without rows `string_agg` gives null, and so the whole text is null, beside a count of 0.
  together: (rows) => `SELECT '[' || string_agg(document, ',') || ']', count(*) FROM (${rows}) AS found`,
};
