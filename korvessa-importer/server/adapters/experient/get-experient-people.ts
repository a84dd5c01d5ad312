/*
 * Reads the registrants of a show and then the lookup list that puts their question and answer
 * codes into words, and joins both into flat records. Both lists go through `readAll`, which uses
 * the first page to learn the token and the number of pages. Credentials, client and XML reader
 * travel together in `access`. The registrants also go along unchanged as raw data.
 */
import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { ensureArray, recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { openSoap } from "korvessa-importer/server/adapters/common/soap";
import { xmlToJson } from "korvessa-importer/server/adapters/common/xml";
import {
  DEMOGRAPHICS,
  type List,
  readAllDemographics,
  readAllRegistrants,
  readList,
  REGISTRANTS,
} from "korvessa-importer/server/adapters/experient/pages";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { ExperientIntegrationSchema } from "korvessa-schema/models/communities/integrations/experient";
import { schema } from "korvessa-platform/schema/schema";
import { textOf } from "korvessa-utilities/common/operation";
import { get, groupBy, mapValues, omit } from "korvessa-vendor/lodash";

/** All that is written in an element and those inside it. */
const textsIn = (element: unknown): string[] =>
  ensureArray<unknown>(element).flatMap((each) => {
    if (!isFields(each)) return [];
    // An element's own text comes first, and only without one are its children searched, never its
    // attributes. `RegistrantFlag` with the flags VIP and Press thus gives two texts, which
    // `textIn` joins to `VIP,Press`.
    const { _text, _attributes, ...inner } = each;
    return typeof _text === "string" && _text !== "" ? [_text] : Object.values(inner).flatMap(textsIn);
  });
const textIn = (element: unknown): string => textsIn(element).join(",");

type Texts = Readonly<Record<"question" | "answer", string>>;

/** What was asked and answered, by the codes that registrants have for both. */
const readLookups = (lookups: readonly Fields[]): ReadonlyMap<string, Texts> =>
  new Map(
    lookups.map((lookup) => [
      `${textIn(lookup["QuestionCode"])} ${textIn(lookup["AnswerCode"])}`,
      { question: textIn(lookup["QuestionText"]), answer: textIn(lookup["AnswerText"]) },
    ]),
  );

/** Purchases stay with the raw data: nobody's profile shows them. */
function toRecord(registrant: Fields, lookups: ReadonlyMap<string, Texts>): Fields {
  const answers = recordsAt(registrant, "Demographics.Demographic").map((given) => {
    const [question, answer] = [textIn(given["QuestionCode"]), textIn(given["AnswerCode"])];
    const texts = lookups.get(`${question} ${answer}`);
    // A code without a lookup, or with an empty text in it, stands for itself, so no answer gets
    // lost: Q2 with X becomes the column Q2 with the value X.
    return { question: texts?.question || question, answer: texts?.answer || answer };
  });
  // Several answers to one question share a column: A and B to Q1 give `Field A,Field B`. Grouping
  // goes by the text, so two codes with the same wording fall together as well.
  const columns = mapValues(groupBy(answers, "question"), (same) =>
    same.map(({ answer }) => answer).join(","),
  );
  // The registrant's own elements come last, so a question worded like one of them, such as
  // FirstName, cannot overwrite it.
  return { ...columns, ...mapValues(omit(registrant, "Purchases", "Demographics"), textIn) };
}

/** What a list says of itself, in an element or an attribute. */
const detailOf = (list: unknown, name: string): string =>
  textIn(get(list, name)) || (textOf(get(list, "_attributes"), name) ?? "");

const settingsSchema = ExperientIntegrationSchema.extend(
  schema({ username: String, password: String, showCode: String }),
);

/** Who has registered for a show. The first page names the token and the number of all pages. */
export const getExperientPeople = dataFetcher(settingsSchema, async ({ settings, isTest }) => {
  const { showCode, username, password } = settings;
  const host = addressOf("experient");
  const client = await openSoap(`${host}/RealTimeServices/Export.asmx?WSDL`);
  const access = { xml2json: xmlToJson, client, showCode, username, password };

  async function readAll(list: List, readPages: typeof readAllRegistrants): Promise<Fields[]> {
    const first = await readList(list, { ...access, pageToken: "", currentPage: 1 });
    // A missing number gives 0 and an unreadable one NaN; both count as one page.
    const totalPages = Number(detailOf(first, "TotalPages")) || 1;
    // Here the first page is all that is needed, and no further call is made.
    if (isTest || totalPages === 1) return recordsAt(first, list.item);
    // Reading starts again at page 1, now with the token, so four pages take five calls; the items
    // of the first answer are dropped and not counted twice.
    return readPages({ ...access, pageToken: detailOf(first, "PageToken"), totalPages });
  }

  const registrants = await readAll(REGISTRANTS, readAllRegistrants);
  // In a trial this is only the first page of lookups, so some codes may stay without words.
  const lookups = readLookups(await readAll(DEMOGRAPHICS, readAllDemographics));
  return fetched(
    registrants.map((registrant) => toRecord(registrant, lookups)),
    registrants,
  );
});
