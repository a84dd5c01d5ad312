/*
 * Plays a poll through as a member sees it: invitation, form, sending, results and refusal.
 * `instanceOf` stores the records that a vote needs, `show` draws a new poll with them, and the
 * tests then press buttons by their text and read the page. The records are shared by all tests of
 * the module and are not removed, so a later test finds what an earlier one has stored or changed.
 * Polls alone are made anew, under a counted id.
 */
import { userId } from "korvessa-platform/accounts/current-user";
import { getCollection } from "korvessa-platform/collection/registry";
import { stringify } from "korvessa-platform/ejson";
import { afterwards } from "korvessa-platform/testing/afterwards";
import { ANSWERING_METHOD } from "korvessa-ui/components/surveys/survey-instance/sent-vote";
import { SurveyInstanceComponent } from "korvessa-ui/components/surveys/survey-instance/survey-instance";
import { visitAsMember } from "korvessa-ui/containers/testing/member";
import { settle } from "korvessa-ui/testing";
import "korvessa-collections/collections/labels/labels";
import "korvessa-collections/collections/meetings/meetings";
import "korvessa-collections/collections/people/profiles";
import "korvessa-collections/collections/permissions/permissions";
import "korvessa-collections/collections/permissions/roles";
import "korvessa-collections/collections/profiles/attributes";
import "korvessa-collections/collections/surveys/surveys";
import "korvessa-collections/collections/surveys/surveys-answers";
import "korvessa-collections/collections/surveys/surveys-instances";
import store from "imports/ui/store";
import { CRUD, GROUPS, SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { tellAnswer } from "korvessa-utilities/lib/ddp/offline-calls";
import { isOnline, setOnline } from "korvessa-utilities/lib/offline/offline";
import { IntlProvider } from "korvessa-vendor/react-intl";
import { expect, test } from "vitest";

const { id, communityId, page: drawn } = await visitAsMember();
const { page, draw } = drawn;
const personId = id("person A");

/**
 * A record that exists is left as it is, even if other fields are given. The first `put` of an id
 * therefore decides what all later tests see.
 */
const put = (collection: string, _id: string, fields: object): void => {
  const { table } = getCollection(collection);
  if (!table.find({ selector: { _id } })[0]) table.insert({ _id, communityId, ...fields });
};

/** A question to the speaker, with what others have asked. */
function instanceOf(fields: object) {
  // The count before the insertion gives the id: `poll0`, then `poll1`. Two tests below work out
  // the same id by counting, so a change here has to be made there too.
  const _id = `poll${getCollection("surveys-instances").find({}).count()}`;
  put("people-profiles", "memberA", { personId, firstName: "Ada", rolesIds: ["voter"] });
  put("permissions-roles", "voter", { name: SOURCE_ROLES.ATTENDEE });
  put("permissions-roles", "vote", { name: TARGET_ROLES.POLL_ANSWER });
  // Ties the role of the member's profile to the right to answer polls. Without it the button that
  // sends stays disabled.
  put("permissions", "may vote", {
    sourceIds: ["voter"],
    targetIds: ["vote"],
    can: [CRUD.CREATE],
    group: GROUPS.POLLS,
  });
  // `LIST` lets the texts of others count as results, which come before the invitation. `name` is
  // the key under which both the summary and the answers hold this question.
  put("profiles-attributes", "question", {
    name: "ask",
    type: "String",
    label: "Your question?",
    resultType: "LIST",
  });
  put("surveys", "survey", { type: "poll", attributesIds: ["question"], callToActionLabel: "Ask" });
  // `fields` comes last, so that a test can point to another survey, as the evaluation does.
  put("surveys-instances", _id, { surveyId: "survey", entityCollectionName: "pages", ...fields });
  const instance = getCollection("surveys-instances").findOne(_id);
  if (!instance) throw new Error("The poll was not stored");
  return instance;
}

/**
 * The key gives each poll a component of its own; the view chosen in an earlier test does not
 * carry over. No translations are loaded, so the default messages are what the tests look for, and
 * `onError` keeps quiet about it.
 */
const show = (fields: object, reader: string | undefined): void => {
  const surveyInstance = instanceOf(fields);
  draw(
    <IntlProvider locale="en" onError={() => {}}>
      <SurveyInstanceComponent key={surveyInstance._id} surveyInstance={surveyInstance} personId={reader} />
    </IntlProvider>,
  );
};

/**
 * The whole trimmed text has to match: "Ask (Not allowed)" is not found as "Ask".
 */
const button = (name: string): HTMLButtonElement | undefined =>
  [...page.querySelectorAll("button")].find(({ textContent }) => textContent?.trim() === name);
const textArea = (): HTMLTextAreaElement | null => page.querySelector("textarea");

test.each([
  ["a member is invited", {}, personId, ["Your question?", "Ask"]],
  [
    "what others have asked comes first",
    { summary: { ask: { answers: [{ text: "Who pays?", peopleIdsUpVoted: [], upVotesCount: 0 }] } } },
    personId,
    ["Poll Results:", "Who pays?"],
  ],
  ["a closed poll shows its results", { isClosed: true }, personId, ["Poll Results:"]],
  ["results for speakers stay with them", { isClosed: true, onlySpeakersCanViewResults: true }, personId, []],
  ["a visitor is offered the sign-in", {}, undefined, ["Sign in to vote and see the poll results"]],
])("%s", (_name, fields, reader, texts) => {
  show(fields, reader);
  const shown = page.textContent?.replaceAll(/\s+/g, " ") ?? "";
  for (const text of texts) expect(shown).toContain(text);
  // Checks the absence too. For the row with no texts `String([])` is empty, so the results must
  // not appear; that is all this row proves.
  expect(shown.includes("Results:")).toBe(String(texts).includes("Results:"));
});

test("the form stays shut while the community's rules let nobody vote", () => {
  show({}, personId);
  settle(() => button("Ask")?.click());
  const { table } = getCollection("permissions");
  // While voting is not allowed the button has a longer text and is not found, which also yields
  // `false`. `CREATE` is tried last, which leaves the permission as the later tests need it.
  const isOpenWith = (can: readonly string[]): boolean => {
    settle(() => void table.update({ _id: "may vote" }, { $set: { can } }));
    return button("Ask")?.disabled === false;
  };
  expect([isOpenWith([CRUD.READ]), isOpenWith([CRUD.CREATE])]).toEqual([false, true]);
});

test("an answer that the server refuses comes back into the form, with a warning", async () => {
  let isWarned = false;
  // Once true it stays true, even if the warning has vanished before the next look.
  store.subscribe(() => (isWarned ||= store.getState().flashes.get("flashes").size > 0));
  show({}, personId);
  settle(() => button("Ask")?.click());
  // Both the invitation and the form call their button "Ask". This second press sends an empty
  // form, which the check for required text holds back, so the text area is still there.
  settle(() => button("Ask")?.click());
  expect(textArea()).not.toBeNull();
  settle(() => {
    const area = textArea();
    // React notices only what is set past its own property of the element.
    Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, "value")?.set?.call(area, "Who pays?");
    area?.dispatchEvent(new Event("input", { bubbles: true }));
  });
  settle(() => button("Ask")?.click());
  // The server knows nothing of this poll.
  await expect.poll(() => isWarned, { timeout: 20_000 }).toBe(true);
  await expect.poll(() => textArea()?.value).toBe("Who pays?");
});

test("a first answer is shown as given while it is on its way, also after the page was loaded anew", async () => {
  const given = { answersByAttributeKey: { ask: { text: "Who pays?" } } };
  afterwards(() => {
    globalThis.methodsStore = undefined;
    setOnline(true);
  });
  setOnline(false);
  isOnline({ reactive: true });
  // Has to be in place before the poll is drawn, because the search for a waiting vote gives up at
  // once without a store.
  globalThis.methodsStore = {
    iterate: async (visit) => {
      // Worked out when the store is read, after `show` has added the poll: with four polls stored
      // the newest is `poll3`.
      const surveyInstanceId = `poll${getCollection("surveys-instances").find({}).count() - 1}`;
      const terms = stringify({ ...given, surveyInstanceId });
      await visit({ methodName: ANSWERING_METHOD, terms, methodDate: 1, userId: userId() }, "call");
    },
    setItem: async () => {},
    removeItem: async () => {},
    waiting: () => [],
  };
  show({}, personId);
  await expect.poll(() => page.textContent).toContain("Who pays?");
  // The waiting vote counts as an answer, so nobody is invited again.
  expect(button("Ask")).toBeUndefined();
  settle(() => button("Change your entry")?.click());
  expect(textArea()?.value).toBe("Who pays?");
  // The refusal drops the waiting vote but leaves the view at "editing": the form stays open with
  // its button.
  settle(() => void tellAnswer("call", new Error("This poll is closed.")));
  expect(button("Ask")).toBeDefined();
});

test("whoever rates a session reads who will see it, and need not answer everything", async () => {
  put("profiles-attributes", "stars", { name: "stars", type: "Rating", label: "How good was it?" });
  put("profiles-attributes", "feedback", { name: "feedback", type: "RichText", label: "Anything else?" });
  put("surveys", "evaluation", { type: "evaluation", attributesIds: ["stars", "feedback"] });
  show({ surveyId: "evaluation", type: "evaluation", onlySpeakersCanViewResults: true }, personId);
  settle(() => button("Rate this session")?.click());
  expect(page.textContent).toContain("without your name");
  // Nothing is filled in yet, so the check that covers all answers objects.
  settle(() => button("Submit")?.click());
  expect(page.textContent).toContain("Give a rating, or write something");
  settle(() => {
    // The text area belongs to the second question. Writing there is enough, although the stars
    // stay empty.
    const area = textArea();
    Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, "value")?.set?.call(area, "Short");
    area?.dispatchEvent(new Event("input", { bubbles: true }));
  });
  settle(() => button("Submit")?.click());
  expect(page.textContent).not.toContain("Give a rating");
});

test("whoever changes an entry hears of its votes, and not of those for another one or of their own", () => {
  const entry = (text: string, peopleIdsUpVoted: readonly string[]) => ({
    ...{ text, personId, peopleIdsUpVoted },
    upVotesCount: peopleIdsUpVoted.length,
  });
  // Both entries are by the same member; the first has a vote from somebody else, the second just
  // their own.
  const answers = [entry("Who pays?", ["someone"]), entry("Who rows?", [personId])];
  for (const [text, isSaid] of [
    ["Who pays?", true],
    ["Who rows?", false],
  ] as const) {
    // Counted before `show` adds the poll, this is the id that the poll is about to get. The
    // answer has to be stored first, so that the poll opens with "Change your entry".
    const surveyInstanceId = `poll${getCollection("surveys-instances").find({}).count()}`;
    const answersByAttributeKey = { ask: { text } };
    put("surveys-answers", text, { surveyInstanceId, personId, answersByAttributeKey });
    show({ summary: { ask: { answers } } }, personId);
    settle(() => button("Change your entry")?.click());
    expect(textArea()?.value).toBe(text);
    // The second argument names the entry in the message if the expectation fails.
    expect(page.textContent?.includes("Others have voted"), text).toBe(isSaid);
  }
});
