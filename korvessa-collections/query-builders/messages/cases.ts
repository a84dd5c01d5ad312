/*
 * Sample documents and expected results for the message and forum queries, in the same shape as
 * the meetings cases: a row names a query, its params and the keys it should find, or `false` when
 * the query cannot be built. The messages form a public forum with a thread two levels deep and a
 * private inbox with one reply, so the rows can check threading, pinning and who may read what.
 */
import * as messages from "korvessa-collections/query-builders/messages";
import * as forums from "korvessa-collections/query-builders/messages/forums";
import { type QueryCases, day, idOf } from "korvessa-collections/query-builders/query-cases";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Forum ids. `plaza` and `inbox` are looked up as forum documents as well, while `talk` only holds
 * `chat`, the empty root.
 */
const [plaza, inbox, talk] = [idOf("plaza"), idOf("inbox"), idOf("taLk")];
/**
 * `ada` wrote `note` and `bob` is its recipient, while `cem` is neither, so the same private query
 * finds the note for `bob` and nothing for `cem`.
 */
const [ada, bob, cem] = [idOf("ada"), idOf("bob"), idOf("cem")];
/**
 * Heads of the two threads. `reply` and `deep` both carry `hello` as `postId`, but only `reply`
 * has it as `parentId`, which is how direct replies differ from deeper ones.
 */
const [hello, note] = [idOf("heLLo"), idOf("note")];

/**
 * `rules` comes before `news` in the forum rows because it is pinned, though its last activity is
 * a day older. A private forum query without a `personId` finds nothing, and the row where `cem`
 * adds a disjunctive search on the forum id must stay empty, since a search may not widen the
 * recipient check. In the forums, "owner" joins its params with or: `plaza` by id plus the
 * keynote's `meetingId` gives both.
 */
export const messagesCases: readonly QueryCases[] = [
  {
    collection: COLLECTIONS_NAMES.MESSAGES,
    queries: messages,
    documents: {
      hello: { forumId: plaza, authorId: ada, lastActivityAt: day(1), updatedAt: day(1) },
      news: { forumId: plaza, authorId: bob, lastActivityAt: day(2), updatedAt: day(2) },
      rules: { forumId: plaza, authorId: bob, isPinned: true, lastActivityAt: day(1), updatedAt: day(3) },
      reply: { forumId: plaza, authorId: bob, parentId: hello, postId: hello, lastActivityAt: day(3) },
      deep: { forumId: plaza, authorId: ada, parentId: idOf("repLy"), postId: hello, lastActivityAt: day(4) },
      chat: { forumId: talk, isRoot: true, messagesCount: 0 },
      note: { forumId: inbox, isPrivate: true, authorId: ada, recipientsIds: [bob], lastActivityAt: day(5) },
      thanks: { forumId: inbox, isPrivate: true, authorId: bob, parentId: note, postId: note },
    },
    finds: [
      ["forumId", { forumId: plaza }, ["rules", "news", "hello"]],
      ["forumId", { forumId: plaza, parentId: hello }, ["reply"]],
      ["forumId", { forumId: plaza, isPrivate: false, messageId: hello }, ["hello"]],
      ["forumId", { forumId: inbox }, []],
      ["forumId", { forumId: inbox, isPrivate: true, personId: bob }, ["note"]],
      ["forumId", { forumId: inbox, isPrivate: true, personId: cem }, []],
      ["forumId", { forumId: inbox, isPrivate: true }, []],
      // A reply names no recipients: whoever got it from the server finds it.
      ["forumId", { forumId: inbox, isPrivate: true, personId: ada, parentId: note }, ["thanks"]],
      [
        "forumId",
        {
          forumId: inbox,
          isPrivate: true,
          personId: cem,
          searchBy: [{ field: "forumId", value: inbox, comparator: "$eq", disjunctive: true }],
        },
        [],
      ],
      ["forumId", {}, false],
      ["search", { forumId: plaza, limit: 1 }, ["rules"]],
      ["messageId", { forumId: inbox, messageId: note, isPrivate: true, personId: bob }, ["note"]],
      ["postId", { forumId: plaza, messageId: hello }, ["reply", "hello"]],
      [
        "postId",
        { forumId: plaza, messageId: hello, shouldFetchAllLevels: true },
        ["deep", "reply", "hello"],
      ],
      ["postId", { forumId: plaza, postId: hello }, ["deep", "reply"]],
      ["postId", { forumId: plaza }, ["rules", "news", "hello"]],
      ["parentId", { parentId: hello }, ["reply"]],
      ["community", { isPrivate: true }, ["rules", "news", "hello"]],
      ["communityExport", { skip: 1, limit: 2 }, ["news", "hello"]],
      ["id", { id: note }, ["note"]],
      ["ids", { ids: [hello, note] }, ["hello", "note"]],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.MESSAGES_FORUMS,
    queries: forums,
    documents: {
      plaza: { type: "general", updatedAt: day(1) },
      inbox: { type: "inbox", isPrivate: true, updatedAt: day(2) },
      keynote: { type: "meeting", meetingId: idOf("keynote"), updatedAt: day(3) },
      booth: { organizationId: idOf("acme"), isPrivate: false, updatedAt: day(4) },
    },
    finds: [
      ["community", {}, ["booth", "keynote", "inbox", "plaza"]],
      ["community", { isPrivate: false, types: ["general", "inbox"] }, ["plaza"]],
      ["owner", { id: plaza }, ["plaza"]],
      ["owner", { id: plaza, meetingId: idOf("keynote") }, ["plaza", "keynote"]],
      ["owner", { organizationId: idOf("acme") }, ["booth"]],
      ["id", { id: plaza }, ["plaza"]],
      ["ids", { ids: [plaza] }, ["plaza"]],
    ],
  },
];
