/*
 * Pairs sample documents of six collections with the query builders to run over them and the
 * results to expect. A find names a builder by its export without the leading "by", then gives the
 * params and the keys of the documents that should come back. An empty list stands for a query
 * that matches nothing, while false marks params that should yield no list at all, such as a user
 * id without an account. Names such as adaZ and bobZ are not keys in these documents, so whatever
 * runs the table has to supply them.
 */
import * as notes from "korvessa-collections/query-builders/notes";
import { queryBuilders as notifications } from "korvessa-collections/query-builders/notifications/query-builders";
import { ELSEWHERE, HERE, type QueryCases, day, idOf } from "korvessa-collections/query-builders/query-cases";
import { surveysQueryBuilders } from "korvessa-collections/query-builders/surveys/surveys";
import { surveysAnswersQueryBuilders } from "korvessa-collections/query-builders/surveys/surveys-answers";
import { surveysInstancesQueryBuilders } from "korvessa-collections/query-builders/surveys/surveys-instances";
import * as users from "korvessa-collections/query-builders/users";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * The text given to idOf matters for ada, because the users finds pass it as the id of the
 * document keyed ada; bob only serves as a reference in personId and recipientPersonId. Among
 * ada's notifications, read: false still expects lead, whose read is true, so false sets no
 * condition. Leaving out read ones takes { $ne: true }, which together with a type other than
 * campaign keeps just gone. Removal is up to the caller there too: gone is expected unless
 * removedAt: { $exists: false } is passed.
 */
const [ada, bob] = [idOf("ada"), idOf("bob")];
/**
 * quiz must spell the key of the surveys document it selects, whereas keynote, lunch and poll are
 * only references, so documents and finds have to share these constants. For ada's notes,
 * meetingId keynote alone expects idea, but adding meetingIds [lunch] expects menu: the list takes
 * the place of the single id. An empty meetingIds expects no notes, while an empty
 * excludeSurveyIds excludes nothing and still expects atLunch. Excluding poll and asking for
 * surveyId poll at once expects no instance, because both conditions hold together.
 */
const [keynote, lunch, poll, quiz] = [idOf("keynote"), idOf("Lunch"), idOf("poLL"), idOf("quiz")];

/** What belongs to single people: their accounts, notes, notices and answers. */
export const peopleCases: readonly QueryCases[] = [
  {
    collection: COLLECTIONS_NAMES.USERS,
    queries: users,
    documents: {
      ada: { accountId: HERE, emails: [{ address: "ada@fair.org" }], isSupervisor: true, updatedAt: day(1) },
      bob: { accountId: HERE, emails: [{ address: "bob@fair.org" }], isSupervisor: true, updatedAt: day(2) },
      cem: { accountId: HERE, emails: [{ address: "" }], updatedAt: day(3) },
    },
    finds: [
      ["accountIdAndEmailAddress", { accountId: HERE, email: " Ada@Fair.org" }, ["ada"]],
      ["accountIdAndEmailAddress", { accountId: HERE }, ["cem"]],
      ["accountIdAndEmailAddress", { accountId: HERE, email: "nobody" }, false],
      ["id", { accountId: ELSEWHERE, id: ada }, []],
      ["id", { id: ada }, false],
      ["ids", { ids: [ada, idOf("bobZ")] }, ["ada", "bobZ"]],
      [
        "search",
        {
          sortBy: [
            { field: "accountId", order: -1 },
            { field: "updatedAt", order: -1 },
          ],
        },
        ["bob", "ada", "bobZ", "adaZ"],
      ],
      [
        "search",
        {
          searchBy: [
            { field: "searchAll", fieldKey: "searchAll", value: "whatever" },
            { field: "accountId", value: HERE, comparator: "$eq" },
            { field: "isSupervisor", value: false, comparator: "$eq", disjunctive: true },
          ],
        },
        [],
      ],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.NOTES,
    queries: notes,
    documents: {
      idea: { personId: ada, meetingId: keynote, updatedAt: day(1) },
      menu: { personId: ada, meetingId: lunch, updatedAt: day(2) },
      free: { personId: ada, updatedAt: day(3) },
      secret: { personId: bob, meetingId: keynote, updatedAt: day(4) },
    },
    finds: [
      ["personId", { personId: ada }, ["idea", "menu", "free"]],
      ["personId", { personId: ada, meetingId: keynote }, ["idea"]],
      ["personId", { personId: ada, meetingId: keynote, meetingIds: [lunch] }, ["menu"]],
      ["personId", { personId: ada, afterUpdatedAt: day(1), meetingIds: [] }, []],
      ["personId", { personId: { $exists: true } }, false],
      ["search", { personId: ada, limit: 2 }, ["free", "menu"]],
      ["community", { limit: 1 }, ["secret"]],
      ["id", { id: idOf("idea") }, ["idea"]],
      ["ids", { ids: [idOf("idea")] }, ["idea"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.NOTIFICATIONS,
    queries: notifications,
    documents: {
      news: { recipientPersonId: ada, type: "campaign", createdAt: day(1) },
      lead: { recipientPersonId: ada, type: "lead", read: true, createdAt: day(2) },
      gone: { recipientPersonId: ada, type: "lead", removedAt: day(3), createdAt: day(3) },
      other: { recipientPersonId: bob, type: "lead", createdAt: day(4) },
    },
    finds: [
      ["search", { recipientPersonId: ada }, ["gone", "lead", "news"]],
      ["search", { recipientPersonId: ada, removedAt: { $exists: false }, read: false }, ["lead", "news"]],
      ["search", { recipientPersonId: ada, type: { $ne: "campaign" }, read: { $ne: true } }, ["gone"]],
      ["search", { recipientPersonId: ada, type: { $where: "sleep(1)" } }, false],
      ["search", {}, false],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.SURVEYS,
    queries: surveysQueryBuilders,
    documents: {
      poll: { type: "POLL", name: "Lunch?", updatedAt: day(1) },
      quiz: { type: "SURVEY", name: "Quiz", updatedAt: day(2) },
      gone: { type: "POLL", name: "Gone", removedAt: day(3), updatedAt: day(3) },
    },
    finds: [
      ["search", { type: "POLL" }, ["poll"]],
      ["search", { excludeIds: [quiz] }, ["poll"]],
      ["searchForApi", { ids: [quiz, idOf("gone")] }, ["gone", "quiz"]],
      ["selection", { selected: [quiz] }, ["quiz"]],
      ["community", { limit: 1 }, ["gone"]],
      ["id", { id: quiz }, ["quiz"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.SURVEYS_ANSWERS,
    queries: surveysAnswersQueryBuilders,
    documents: {
      yes: { surveyId: poll, surveyInstanceId: lunch, personId: ada, updatedAt: day(1) },
      no: { surveyId: poll, surveyInstanceId: keynote, personId: bob, updatedAt: day(2) },
    },
    finds: [
      ["personId", { personId: ada }, ["yes"]],
      ["search", { surveyInstanceId: keynote }, ["no"]],
      ["searchForApi", { surveyId: poll }, ["no", "yes"]],
      ["selection", { selected: [idOf("yes"), idOf("noZ")] }, ["yes"]],
      ["community", { limit: 1 }, ["no"]],
      ["id", { id: idOf("no") }, ["no"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.SURVEYS_INSTANCES,
    queries: surveysInstancesQueryBuilders,
    documents: {
      atLunch: { surveyId: poll, entityId: lunch, type: "POLL", updatedAt: day(1) },
      atKeynote: { surveyId: quiz, entityId: keynote, type: "SURVEY", updatedAt: day(2) },
    },
    finds: [
      ["search", { excludeSurveyIds: [poll], surveyId: quiz }, ["atKeynote"]],
      ["search", { excludeSurveyIds: [poll], surveyId: poll }, []],
      ["search", { entityId: lunch, excludeSurveyIds: [] }, ["atLunch"]],
      ["selection", { mode: "total" }, ["atLunch", "atKeynote"]],
      ["community", { limit: 1 }, ["atKeynote"]],
      ["id", { id: idOf("atLunch") }, ["atLunch"]],
    ],
  },
];
