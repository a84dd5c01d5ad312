/*
 * Runs the Experient import against an imitated SOAP service with four pages of two registrants
 * and one page of lookups. The recorded calls show how the adapter pages: a first call without a
 * token learns the token and the number of pages, and then all pages are read with it.
 */
import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { startSoapService } from "korvessa-importer/server/adapters/testing/soap-service";
import { expect, test } from "vitest";

const PARAMETERS = ["showCode", "username", "password", "pageToken", "currentPage"];
const OPERATIONS = { PullRegistrantList: PARAMETERS, PullDemographicsLookupList: PARAMETERS };
/**
 * The ampersand in the password has to be escaped in the XML of the request; the comparison of
 * parameters below shows that it arrives intact.
 */
const settings = { username: "reader", password: "p&ss", showCode: "S1" };

const registrant = (id: string, more = ""): string =>
  `<Registrant><RegistrantID>${id}</RegistrantID>${more}</Registrant>`;

/**
 * Q1 has two answers with lookups, which must be joined in one column. Q2 has no lookup and must
 * appear under its bare codes.
 */
const ANSWERS = `<Demographics>
  <Demographic><QuestionCode>Q1</QuestionCode><AnswerCode>A</AnswerCode></Demographic>
  <Demographic><QuestionCode>Q1</QuestionCode><AnswerCode>B</AnswerCode></Demographic>
  <Demographic><QuestionCode>Q2</QuestionCode><AnswerCode>X</AnswerCode></Demographic>
</Demographics><Purchases><Purchase>1</Purchase></Purchases><FirstName>Zo&#235;</FirstName>
<RegistrantFlag><Flag>VIP</Flag><Flag>Press</Flag></RegistrantFlag>`;

const LOOKUPS = ["A", "B"]
  .map(
    (code) => `<DemographicsLookup><QuestionCode>Q1</QuestionCode><QuestionText>Your field</QuestionText>
<AnswerCode>${code}</AnswerCode><AnswerText>Field ${code}</AnswerText></DemographicsLookup>`,
  )
  .join("");

const startExperient = (error = "") =>
  startSoapService(
    OPERATIONS,
    ({ operation, parameters: { currentPage } }) => {
      // This list names no number of pages, so the adapter takes it for a single page and calls
      // once.
      if (operation === "PullDemographicsLookupList")
        return `<DemographicsLookupList>${LOOKUPS}</DemographicsLookupList>`;
      // The error stands beside registrants that could be read, so the test shows that it
      // outweighs them.
      const errors = currentPage === "3" && error ? `<Errors>${error}</Errors>` : "";
      const people = registrant(`${currentPage}a`, ANSWERS) + registrant(`${currentPage}b`);
      return `<RegistrantList PageToken="T" TotalPages="4">${errors}${people}</RegistrantList>`;
    },
    "experient",
  );

test("registrants are read page by page, with what they have answered", async () => {
  const { calls } = await startExperient();
  const { jsonArray } = await fetchFrom("EXPERIENT", "People", { settings });
  expect(jsonArray.map(({ RegistrantID }) => RegistrantID)).toEqual([
    "1a",
    "1b",
    "2a",
    "2b",
    "3a",
    "3b",
    "4a",
    "4b",
  ]);
  expect(jsonArray[0]).toEqual({
    RegistrantID: "1a",
    FirstName: "Zoë",
    RegistrantFlag: "VIP,Press",
    "Your field": "Field A,Field B",
    Q2: "X",
  });
  // The first call is left out, as it had no token yet. Page 1 is then asked for a second time,
  // now with token T.
  expect(calls.slice(1, 5).map(({ parameters }) => parameters)).toEqual(
    ["1", "2", "3", "4"].map((currentPage) => ({ ...settings, pageToken: "T", currentPage })),
  );
});

test("a trial reads one page", async () => {
  const { calls } = await startExperient();
  expect((await fetchFrom("EXPERIENT", "People", { settings, isTest: true })).jsonArray).toHaveLength(2);
  // One call for the registrants and one for the lookups.
  expect(calls).toHaveLength(2);
});

test("a page with an error fails the import, with what the service says", async () => {
  await startExperient("Too many calls");
  // Pages 1 and 2 were read without trouble, yet nothing of them is returned.
  await expect(fetchFrom("EXPERIENT", "People", { settings })).rejects.toThrow(
    'Failed to get registrants page 3. Error "Too many calls"',
  );
});
