import { Client } from "imports/startup/load-tests/testing/client";
import { help } from "imports/startup/load-tests/testing/helper";
import { clock, type Member } from "imports/startup/load-tests/testing/members";
import { isFields } from "korvessa-platform/ejson";
import type { Fields } from "korvessa-platform/ejson";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { chunk, sum } from "korvessa-vendor/lodash";

/** The audience of a live session: everybody has its page open, with the chat and the polls. */

export type Keynote = Readonly<{
  accountId: string;
  communityId: string;
  siteId: string;
  members: readonly Member[];
  meetingId: string;
  filesIds: readonly string[];
  labelsIds: readonly string[];
  forumId: string;
  /** The beginning of the chat, to which all lines answer. */
  chatId: string;
  pollsIds: readonly string[];
  poll: Readonly<{ _id: string; question: string; choices: readonly string[]; answers: number }>;
}>;

type Session = Omit<Keynote, "members">;

export type Order =
  | Readonly<{ enter: readonly Member[]; session: Session; port: number; readCompressed: boolean }>
  /** The first so many each write a line, one after the other within this time in milliseconds, until the end. */
  | Readonly<{ write: number; within: number; rounds: number }>
  /** The first so many each vote within this time. */
  | Readonly<{ vote: number; within: number }>
  | Readonly<{ report: true }>;

/** How many took so many milliseconds. */
export type Times = Record<number, number>;

/** Times of day are milliseconds since the epoch. */
export type Heard = Readonly<{
  written: number;
  /** Until a member had a line, with its author's name. */
  lines: Times;
  /** Until a vote was answered. */
  votes: Times;
  lastVoteAt: number;
  /** How many votes the members see, with how many of them see so many. */
  results: Readonly<Record<number, number>>;
  /** When the last of them saw another result. */
  lastResultAt: number;
  problems: readonly string[];
}>;

const { PEOPLE_PROFILES, MESSAGES_SEARCH, SURVEYS_INSTANCES } = COLLECTIONS_NAMES;

/** So many enter at the same moment. */
const AT_ONCE = 20;

/** Every so many votes a connection is weak, and the vote is sent again. */
const REPEATED = 50;

/** What the session's page subscribes to, in its order. */
function subscriptionsOf({ personId }: Member, session: Session) {
  const { accountId, communityId, siteId, meetingId, filesIds, labelsIds, forumId, chatId, pollsIds } =
    session;
  const scope = { accountId, communityId, siteId };
  const createdAt = new Date();
  const page: readonly (readonly [name: string, terms: object])[] = [
    ["extraInitialData", {}],
    ["changes", { namespace: communityId }],
    ["meetings/meetings#byId", { id: meetingId }],
    ["meetings/memberships#byOwner", { personId, meetingIds: [meetingId] }],
    [
      "profiles/attributes#byCollectionName(withLabelSetsLabels)",
      { collectionName: "meetings", ignoreNames: [] },
    ],
    ["files#byIds", { ids: filesIds }],
    ["people/profiles#bySearch", { meetingId, skip: 0, limit: 8, resultId: "audience" }],
    ["labels/labels#byIds", { ids: labelsIds }],
    ["meta/counts", { parentId: meetingId, collectionName: "meetings", reactiveCounts: true }],
    [
      "meetings/meetings#appBySearch",
      {
        parentId: meetingId,
        sortBy: [
          { field: "startsAt", order: 1 },
          { field: "name", order: 1 },
        ],
        limit: 10,
        skip: 0,
        resultId: "parts",
      },
    ],
    ...labelsIds.map((id) => ["labels/labels#byIds", { ids: [id] }] as const),
    [
      "surveys/surveysInstances#byEntity",
      {
        entityId: meetingId,
        entityCollectionName: "meetings",
        isClosed: false,
        shouldFetchAttributeData: false,
      },
    ],
    ...pollsIds.map((id) => ["surveys/surveysInstances#byId", { id }] as const),
    ["messages/forums#byOwner", { meetingId }],
    [
      "messages/messages#byChatForum",
      {
        forumId,
        messageId: chatId,
        isPrivate: false,
        personId,
        shouldFetchAllLevels: true,
        searchBy: [],
        sortBy: [{ field: "createdAt", order: -1 }],
        limit: 50,
        skip: 0,
        resultId: "chat",
      },
    ],
    ["notifications/notifications#snoozed", {}],
    ["offline/removedItems#byCommunityId", { createdAt }],
    ["offline/removedItems#byAccountId", { createdAt }],
    ["offline/removedItems#byPersonId", { createdAt, personId }],
  ];
  return page.map(([name, terms]) => ({ name, params: [{ ...terms, ...scope }, null] }));
}

const problems: string[] = [];
const lines: Times = {};
const votes: Times = {};
let written = 0;
let lastVoteAt = 0;
let lastResultAt = 0;

function note(times: Times, since: number): void {
  const duration = Math.round(clock() - since);
  times[duration] = (times[duration] ?? 0) + 1;
}

const SAID_AT = /said at (\d+)/;

class Guest {
  /** The people whose names the member can read. */
  readonly #names = new Map<string, string>();
  /** Lines whose authors are still unknown. */
  #nameless: (readonly [authorId: string, saidAt: number])[] = [];
  #client: Client | undefined;
  /** The votes that the member sees in the poll. */
  result = 0;

  constructor(
    readonly member: Member,
    readonly session: Session,
  ) {}

  async enter(port: number, readsCompressed: boolean): Promise<this> {
    const { member, session } = this;
    const client = await Client.open(
      port,
      member.token,
      (message) => this.#take(message),
      (problem) => problems.push(problem),
      readsCompressed,
    );
    this.#client = client;
    await Promise.all(
      subscriptionsOf(member, session).map(({ name, params }) => client.subscribe(name, params)),
    );
    return this;
  }

  async write(round: number): Promise<void> {
    const { forumId } = this.session;
    const body = `<p class="paragraph-node normal-paragraph-node" data-subtype="normal">A line, said at ${Math.round(clock())}</p>`;
    const doc = { forumId, body, isPrivate: false };
    await this.#call("messages/messages#create", { doc }, `line${round}`);
    written++;
  }

  async vote(number: number): Promise<void> {
    const { _id: surveyInstanceId, question, choices } = this.session.poll;
    const answersByAttributeKey = { [question]: [choices[number % choices.length]] };
    const since = clock();
    const vote = () =>
      this.#call("surveys/surveysInstances#answer", { surveyInstanceId, answersByAttributeKey }, "vote");
    await Promise.all(number % REPEATED === 0 ? [vote(), vote()] : [vote()]);
    note(votes, since);
    lastVoteAt = clock();
  }

  async #call(method: string, parameter: Fields, key: string): Promise<void> {
    const { accountId, communityId, siteId } = this.session;
    await this.#client?.call(
      method,
      { ...parameter, accountId, communityId, siteId },
      `${this.member.personId}${key}`,
    );
  }

  #take({ msg, collection, id, fields }: Fields): void {
    if (collection === PEOPLE_PROFILES) this.#meet(String(id), msg === "removed" ? undefined : fields);
    if (!isFields(fields)) return;
    if (collection === MESSAGES_SEARCH && msg === "added") {
      const saidAt = Number(SAID_AT.exec(String(fields["body"]))?.[1]);
      const authorId = String(fields["authorId"]);
      // The chat has begun before.
      if (Number.isNaN(saidAt)) return;
      if (this.#names.has(authorId)) note(lines, saidAt);
      else this.#nameless.push([authorId, saidAt]);
    }
    if (collection === SURVEYS_INSTANCES && id === this.session.poll._id) this.#count(fields["summary"]);
  }

  #meet(profileId: string, fields: unknown): void {
    if (fields === undefined) {
      for (const [personId, known] of this.#names) if (known === profileId) this.#names.delete(personId);
      return;
    }
    if (!isFields(fields) || !fields["lastName"]) return;
    const personId = String(fields["personId"]);
    this.#names.set(personId, profileId);
    if (this.#nameless.length === 0) return;
    for (const [authorId, saidAt] of this.#nameless) if (authorId === personId) note(lines, saidAt);
    this.#nameless = this.#nameless.filter(([authorId]) => authorId !== personId);
  }

  #count(summary: unknown): void {
    const results = isFields(summary) ? summary[this.session.poll.question] : undefined;
    if (!isFields(results)) return;
    this.result = sum(
      Object.values(results).map((result) => (isFields(result) ? Number(result["count"]) : 0)),
    );
    lastResultAt = clock();
  }
}

/** Has each of them do something, evenly within a time. */
async function spread(
  guests: readonly Guest[],
  within: number,
  work: (guest: Guest, number: number) => Promise<void>,
): Promise<void> {
  await Promise.all(
    guests.map(async (guest, number) => {
      await new Promise((resolve) =>
        setTimeout(resolve, (within * (number + Math.random())) / guests.length),
      );
      await work(guest, number);
    }),
  );
}

/** What a process of guests does, from its start to its end. */
export function playGuests(): void {
  const guests: Guest[] = [];
  help<Order>(async (order): Promise<Heard> => {
    if ("enter" in order)
      for (const members of chunk(order.enter, AT_ONCE))
        guests.push(
          ...(await Promise.all(
            members.map((member) => new Guest(member, order.session).enter(order.port, order.readCompressed)),
          )),
        );
    if ("write" in order)
      for (let round = 0; round < order.rounds; round++)
        await spread(guests.slice(0, order.write), order.within, (guest) => guest.write(round));
    if ("vote" in order)
      await spread(guests.slice(0, order.vote), order.within, (guest, number) => guest.vote(number));
    const results: Record<number, number> = {};
    for (const { result } of guests) results[result] = (results[result] ?? 0) + 1;
    return { written, lines, votes, lastVoteAt, results, lastResultAt, problems };
  });
}
