import { fork } from "node:child_process";
import type { ChildProcess } from "node:child_process";
import { once } from "node:events";
import { isFields, parse, stringify } from "korvessa-platform/ejson";
import type { Fields } from "korvessa-platform/ejson";
import { chunk, sortBy } from "korvessa-vendor/lodash";
import { WebSocket } from "korvessa-vendor/ws";

/** Members of an event with the app open, in a process of their own. */

export type Member = Readonly<Record<"personId" | "profileId" | "token", string>>;

/** An event as its members know it. */
export type House = Readonly<{
  accountId: string;
  communityId: string;
  siteId: string;
  members: readonly Member[];
  rolesIds: readonly string[];
  peopleIds: readonly string[];
  /** In the order of their start, with how many have joined. */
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
  /** Each different picture of all sessions' numbers, with how many members have it. */
  pictures: Readonly<Record<string, number>>;
  problems: readonly string[];
}>;

type Event = Omit<House, "members">;

type Order =
  | Readonly<{ open: readonly Visit[]; event: Event; port: number }>
  | Readonly<{ join: string; number: number }>
  | "report";

export const MEMBERS = "members";

/** Sessions with their numbers of members, as a text that is the same for whoever knows the same. */
export const pictureOf = (counts: readonly (readonly [meetingId: string, count: number])[]): string =>
  JSON.stringify(sortBy(counts, ([meetingId]) => meetingId));

/** So many open the app at the same moment. */
const AT_ONCE = 25;

const clock = (): Time => performance.timeOrigin + performance.now();

/** What the screens subscribe to, in their order, as a browser sends it. */
function subscriptionsOf({ member: { personId }, screen }: Visit, event: Event) {
  const { accountId, communityId, siteId, rolesIds, peopleIds, sessions } = event;
  const scope = { accountId, communityId, siteId };
  const meetingIds = sessions.map(({ _id }) => _id);
  const createdAt = new Date();
  const screens: Readonly<Record<Screen, readonly (readonly [name: string, terms: object])[]>> = {
    home: [
      ["extraInitialData", {}],
      ["changes", { namespace: communityId }],
      ["offline/removedItems#byCommunityId", { createdAt }],
      ["offline/removedItems#byAccountId", { createdAt }],
      ["offline/removedItems#byPersonId", { createdAt, personId }],
    ],
    agenda: [
      ["meetings/calendars#byCurrentCommunity", { timeZone: "UTC", personId }],
      ["meetings/meetings#appBySearch", { isPrivate: false, resultId: "agenda" }],
      ["profiles/attributes#byCollectionName(withLabelSetsLabels)", { collectionName: "meetings" }],
      ["resources/locations#byCurrentCommunity", {}],
      ["meetings/memberships#byAgenda", { personId, rolesIds, meetingIds }],
      ["people/profiles#byPeopleIds", { peopleIds }],
    ],
    session: [["meetings/meetings#byId", { id: meetingIds[0] }]],
  };
  return SCREENS.slice(0, SCREENS.indexOf(screen) + 1)
    .flatMap((name) => screens[name])
    .map(([name, terms]) => ({ name, params: [{ ...terms, ...scope }, null] }));
}

const answers: { meetingId: string; profileId: string; sentAt: Time; answeredAt: Time }[] = [];
const news = new Map<string, { lastAt: Time; heard: number }>();
const problems: string[] = [];

function hear(what: string): void {
  const present = news.get(what) ?? { lastAt: 0, heard: 0 };
  news.set(what, { lastAt: clock(), heard: present.heard + 1 });
}

class App {
  readonly #counts = new Map<string, number>();
  readonly #calls = new Map<string, (message: Fields) => void>();
  readonly #ready = new Map<string, () => void>();
  #isOpen = false;
  #count = 0;

  constructor(
    readonly socket: WebSocket,
    readonly visit: Visit,
    readonly communityId: string,
  ) {
    socket.on("message", (data) => {
      if (!Buffer.isBuffer(data)) return;
      const content = parse(data.toString());
      for (const message of Array.isArray(content) ? content : [content])
        if (isFields(message)) this.#take(message);
    });
    socket.on("close", () => problems.push("A connection has ended"));
  }

  static async open(port: number, visit: Visit, event: Event): Promise<App> {
    const socket = new WebSocket(`ws://127.0.0.1:${port}/websocket`);
    const app = new App(socket, visit, event.communityId);
    await once(socket, "open");
    app.#send({ msg: "connect", version: "1", support: ["1"], lists: true });
    await app.#call("login", { resume: visit.member.token });
    const subscriptions = subscriptionsOf(visit, event).map(({ name, params }) => {
      const id = String(++app.#count);
      app.#send({ msg: "sub", id, name, params });
      return new Promise<void>((resolve) => app.#ready.set(id, resolve));
    });
    await Promise.all(subscriptions);
    app.#isOpen = true;
    return app;
  }

  /** The numbers of members as the agenda shows them; nothing without one. */
  get picture(): string {
    return pictureOf([...this.#counts]);
  }

  async join(meetingId: string): Promise<void> {
    const { personId, profileId } = this.visit.member;
    const sentAt = clock();
    const selector = { personId, meetingId };
    await this.#call("meetings/memberships#upsert", {
      selector,
      changes: selector,
      communityId: this.communityId,
    });
    answers.push({ meetingId, profileId, sentAt, answeredAt: clock() });
  }

  #send(message: Fields): void {
    this.socket.send(stringify(message));
  }

  async #call(method: string, parameter: Fields): Promise<void> {
    const id = String(++this.#count);
    this.#send({ msg: "method", id, method, params: [parameter], key: `${this.visit.member.personId}${id}` });
    const { error } = await new Promise<Fields>((resolve) => this.#calls.set(id, resolve));
    if (error) problems.push(`${method}: ${stringify(error)}`);
  }

  #take({ msg, collection, id, fields, ...message }: Fields): void {
    if (msg === "ping") this.#send({ msg: "pong" });
    if (msg === "result") this.#calls.get(String(id))?.(message);
    if (msg === "nosub") problems.push(`A subscription has ended: ${stringify(message)}`);
    if (msg === "ready" && Array.isArray(message["subs"]))
      for (const ready of message["subs"]) this.#ready.get(String(ready))?.();
    if (collection === "people-profiles" && msg === "added" && this.#isOpen) hear(String(id));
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
  readonly #process: ChildProcess;

  constructor(program: string) {
    this.#process = fork(program, [MEMBERS], { execArgv: [] });
  }

  /** Opens the app for all of them, a few at a time. */
  async open(port: number, { members: _members, ...event }: House, visits: readonly Visit[]): Promise<void> {
    await this.#ask({ open: visits, event, port });
  }

  /** The member of this number in the list of visits joins a session. */
  join(number: number, meetingId: string): void {
    this.#process.send({ join: meetingId, number } satisfies Order);
  }

  report(): Promise<Seen> {
    return this.#ask("report");
  }

  stop(): void {
    this.#process.kill();
  }

  #ask(order: Order): Promise<Seen> {
    return new Promise((resolve, reject) => {
      this.#process.once("exit", () => reject(new Error("A process of members has ended")));
      this.#process.once("message", (seen: Seen) => resolve(seen));
      this.#process.send(order);
    });
  }
}

/** What such a process does, from its start to its end. */
export function playMembers(): void {
  const apps: App[] = [];
  const report = (): Seen => {
    const pictures: Record<string, number> = {};
    for (const { picture } of apps) pictures[picture] = (pictures[picture] ?? 0) + 1;
    return { answers, news: Object.fromEntries(news), pictures, problems };
  };
  const open = async ({ open: visits, event, port }: Extract<Order, { open: unknown }>): Promise<void> => {
    for (const visitors of chunk(visits, AT_ONCE))
      apps.push(...(await Promise.all(visitors.map((visit) => App.open(port, visit, event)))));
  };
  process.on("disconnect", () => process.exit());
  process.on("message", (order: Order) => {
    if (order === "report") process.send?.(report());
    else if ("join" in order) void apps[order.number]?.join(order.join);
    else void open(order).then(() => process.send?.(report()));
  });
}
