import { Client } from "imports/startup/load-tests/testing/client";
import { help, Helper } from "imports/startup/load-tests/testing/helper";
import { isFields } from "korvessa-platform/ejson";
import type { Fields } from "korvessa-platform/ejson";
import { chunk, union } from "korvessa-vendor/lodash";

/** Members of an event with the app open, in a process of their own. */

export type Member = Readonly<Record<"personId" | "profileId" | "token", string>>;

/** An event as its members know it. */
export type FilledEvent = Readonly<{
  accountId: string;
  communityId: string;
  siteId: string;
  members: readonly Member[];
  /** Of the first session. */
  labelsIds: readonly string[];
  /** With how many have joined. The first one is the one whose page so many look at. */
  sessions: readonly Readonly<{ _id: string; membershipsCount: number }>[];
}>;

/** The screens that can be open; each also keeps what those before it have subscribed to. */
const SCREENS = ["home", "agenda", "session"] as const;
export type Screen = (typeof SCREENS)[number];

export type Visit = Readonly<{ member: Member; screen: Screen }>;

type Time = number;

/** What a process of members has seen. Times are milliseconds since the epoch. */
export type Seen = Readonly<{
  answers: readonly Readonly<{ meetingId: string; profileId: string; sentAt: Time; answeredAt: Time }>[];
  /** When the last of them had it: a session's number of members under "id number", a profile under its id. */
  news: Readonly<Record<string, Readonly<{ lastAt: Time; heard: number }>>>;
  /** The number of each session that is shown to them: one where all see the same. */
  shown: Readonly<Record<string, readonly number[]>>;
  problems: readonly string[];
}>;

type Event = Omit<FilledEvent, "members">;

type Order =
  | Readonly<{ open: readonly Visit[]; event: Event; port: number }>
  | Readonly<{ join: string; number: number }>
  | Readonly<{ report: true }>;

/** So many open the app at the same moment. */
const AT_ONCE = 25;

export const clock = (): Time => performance.timeOrigin + performance.now();

/** A first page is as long as the agenda's. */
const PAGE = 40;

/** What the pages subscribe to, in their order: the same as a browser that goes from one to the next. */
function subscriptionsOf({ member: { personId }, screen }: Visit, event: Event) {
  const { accountId, communityId, siteId, labelsIds, sessions } = event;
  const scope = { accountId, communityId, siteId };
  const id = sessions[0]?._id;
  const createdAt = new Date();
  const ofMeetings = { collectionName: "meetings", reactiveCounts: true };
  const sortBy = [{ field: "startsAt", order: 1 }];
  const screens: Readonly<Record<Screen, readonly (readonly [name: string, terms: object])[]>> = {
    home: [
      ["extraInitialData", {}],
      ["changes", { namespace: communityId }],
      ["meetings/meetings#UpcomingForUser", { limit: 4 }],
      [ATTRIBUTES, { collectionName: "meetings", ignoreLabels: true, ignoreNames: [] }],
      ["notifications/notifications#snoozed", {}],
      ["organizations/talkNow#current", {}],
      ["offline/removedItems#byCommunityId", { createdAt }],
      ["offline/removedItems#byAccountId", { createdAt }],
      ["offline/removedItems#byPersonId", { createdAt, personId }],
    ],
    agenda: [
      ["meetings/calendars#byCurrentCommunity", { timeZone: "UTC", personId }],
      [ATTRIBUTES, { collectionName: "meetings", ignoreNames: [] }],
      ["meta/counts", { ...ofMeetings, searchBy: [] }],
      [MEETINGS, { searchBy: [], sortBy, limit: PAGE, skip: 0, resultId: "agenda" }],
    ],
    session: [
      ["meetings/meetings#byId", { id }],
      ["meetings/memberships#byOwner", { personId, meetingIds: [id] }],
      ["files#byIds", { ids: [] }],
      ["people/profiles#bySearch", { meetingId: id, skip: 0, limit: 8, resultId: "audience" }],
      ["labels/labels#byIds", { ids: labelsIds }],
      ["meta/counts", { ...ofMeetings, parentId: id }],
      [MEETINGS, { parentId: id, sortBy, limit: 10, skip: 0, resultId: "inside" }],
      [
        "surveys/surveysInstances#byEntity",
        { entityId: id, entityCollectionName: "meetings", isClosed: false, shouldFetchAttributeData: false },
      ],
      ["messages/forums#byOwner", { meetingId: id }],
    ],
  };
  return SCREENS.slice(0, SCREENS.indexOf(screen) + 1)
    .flatMap((name) => screens[name])
    .map(([name, terms]) => ({ name, params: [{ ...terms, ...scope }, null] }));
}

const ATTRIBUTES = "profiles/attributes#byCollectionName(withLabelSetsLabels)";
const MEETINGS = "meetings/meetings#appBySearch";

const answers: { meetingId: string; profileId: string; sentAt: Time; answeredAt: Time }[] = [];
const news = new Map<string, { lastAt: Time; heard: number }>();
const problems: string[] = [];

function hear(what: string): void {
  const present = news.get(what) ?? { lastAt: 0, heard: 0 };
  news.set(what, { lastAt: clock(), heard: present.heard + 1 });
}

class App {
  readonly #counts = new Map<string, number>();
  #client: Client | undefined;
  #isOpen = false;

  constructor(
    readonly visit: Visit,
    readonly event: Event,
  ) {}

  async open(port: number): Promise<this> {
    const { visit, event } = this;
    const client = await Client.open(
      port,
      visit.member.token,
      (message) => this.#take(message),
      (problem) => problems.push(problem),
    );
    this.#client = client;
    await Promise.all(
      subscriptionsOf(visit, event).map(({ name, params }) => client.subscribe(name, params)),
    );
    this.#isOpen = true;
    return this;
  }

  /** The numbers of members under the ids of the sessions that are shown. */
  get counts(): ReadonlyMap<string, number> {
    return this.#counts;
  }

  async join(meetingId: string): Promise<void> {
    const { personId, profileId } = this.visit.member;
    const sentAt = clock();
    const selector = { personId, meetingId };
    const { communityId } = this.event;
    const key = `${personId}${meetingId}`;
    await this.#client?.call(
      "meetings/memberships#upsert",
      { selector, changes: selector, communityId },
      key,
    );
    answers.push({ meetingId, profileId, sentAt, answeredAt: clock() });
  }

  #take({ msg, collection, id, fields }: Fields): void {
    if (collection === "people-profiles" && msg === "added" && this.#isOpen) hear(String(id));
    if (collection === "meetings" && msg === "removed") this.#counts.delete(String(id));
    if (collection !== "meetings" || !isFields(fields)) return;
    const count = fields["membershipsCount"];
    if (typeof count !== "number") return;
    const meetingId = String(id);
    const last = this.#counts.get(meetingId) ?? count;
    this.#counts.set(meetingId, count);
    for (let number = last + 1; number <= count; number++) hear(`${meetingId} ${number}`);
  }
}

/** A process full of members. */
export class Members {
  readonly #helper: Helper<Order, Seen>;

  constructor(program: string) {
    this.#helper = new Helper(program);
  }

  /** Opens the app for all of them, a few at a time. */
  async open(
    port: number,
    { members: _members, ...event }: FilledEvent,
    visits: readonly Visit[],
  ): Promise<void> {
    await this.#helper.ask({ open: visits, event, port });
  }

  /** The member of this number in the list of visits joins a session. */
  join(number: number, meetingId: string): void {
    this.#helper.tell({ join: meetingId, number });
  }

  report(): Promise<Seen> {
    return this.#helper.ask({ report: true });
  }

  stop(): void {
    this.#helper.stop();
  }
}

/** What such a process does, from its start to its end. */
export function playMembers(): void {
  const apps: App[] = [];
  const report = (): Seen => {
    const shown: Record<string, readonly number[]> = {};
    for (const { counts } of apps)
      for (const [meetingId, count] of counts) shown[meetingId] = union(shown[meetingId], [count]);
    return { answers, news: Object.fromEntries(news), shown, problems };
  };
  help<Order>(async (order) => {
    if ("join" in order) {
      await apps[order.number]?.join(order.join);
      return undefined;
    }
    if ("open" in order)
      for (const visitors of chunk(order.open, AT_ONCE))
        apps.push(
          ...(await Promise.all(visitors.map((visit) => new App(visit, order.event).open(order.port)))),
        );
    return report();
  });
}
