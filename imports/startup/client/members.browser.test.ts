/*
 * Plays whole visits to an example event in real browsers, and checks the screens, the messages
 * that reached each browser and the stored documents. A Visitor has a browser context of its own
 * and stands between its page and the server, which lets it keep what the server sends and cut the
 * line. The address and the browser are set before each test, so a Visitor can arrive only while a
 * test runs. Its page may be replaced during a test, while its context, and with it the device's
 * storage, stays.
 */
import type { Browser, BrowserContext, Page, WebSocketRoute } from "playwright-core";
import { beforeEach, expect, test, vi } from "vitest";
import { ACCOUNT_MENU, signIn, visitExampleEvent } from "imports/startup/client/testing/example-event";
import { SESSION_KEY } from "korvessa-platform/accounts/login-session";
import { getCollection } from "korvessa-platform/collection/registry";
import { forcedScope } from "korvessa-utilities/lib/scope/client-scope";

const LAST_SEAT = "map the shade";

let address: string;
let browser: Browser;

/** Somebody at a browser of their own, whose connection can be cut and whose messages are kept. */
class Visitor {
  readonly received: string[] = [];
  readonly problems: string[] = [];
  readonly #sockets = new Set<WebSocketRoute>();
  #isCut = false;

  private constructor(
    readonly context: BrowserContext,
    public page: Page,
  ) {}

  static async arrive(): Promise<Visitor> {
    const context = await browser.newContext({ viewport: { width: 1200, height: 900 } });
    const visitor = new Visitor(context, await context.newPage());
    // The route has to be in place before the page opens, or the first socket would go past it and
    // could be neither recorded nor cut.
    await context.routeWebSocket(/websocket/, (socket) => visitor.#connect(socket));
    await visitor.open("/");
    return visitor;
  }

  #connect(socket: WebSocketRoute): void {
    // While the line is cut, each new attempt of the page is closed at once, so its retries fail
    // as well.
    if (this.#isCut) {
      void socket.close();
      return;
    }
    this.#sockets.add(socket);
    const server = socket.connectToServer();
    // Listening to the server ends the automatic passing on in this direction, so each message is
    // sent to the page by hand. What the page sends still goes through by itself.
    server.onMessage((message) => {
      this.received.push(String(message));
      socket.send(message);
    });
  }

  async open(path: string): Promise<void> {
    // The listener belongs to the present page, so a page put in place later is heard too. Opening
    // twice on one page would note each problem twice.
    this.page.on("pageerror", ({ message }) => this.problems.push(message));
    await this.page.goto(address + path);
  }

  async cutConnection(): Promise<void> {
    // Set before the sockets close, because the page may try again as soon as it loses one.
    this.#isCut = true;
    await Promise.all([...this.#sockets].map((socket) => socket.close()));
    this.#sockets.clear();
  }

  reconnect(): void {
    // Opens nothing itself: the page's next attempt gets through.
    this.#isCut = false;
  }

  async signIn(email: string): Promise<void> {
    await signIn(this.page, address, email);
  }

  /** Opens the second day of the agenda. */
  async openAgenda(): Promise<void> {
    await this.page.getByRole("link", { name: "Agenda", exact: true }).first().click();
    await this.page.getByRole("list", { name: "Days" }).getByRole("button").nth(1).click();
    await this.session(LAST_SEAT).waitFor();
  }

  session(name: string) {
    return this.page.getByRole("listitem").filter({ hasText: name });
  }

  join(name: string): Promise<void> {
    // The pattern fits "Join" as well as "Join wait list", so the same step serves a session that
    // is full.
    return this.session(name).getByRole("button", { name: /^Join/ }).click();
  }

  sees(name: string, text: string): Promise<void> {
    return this.session(name).getByText(text).waitFor();
  }
}

/** The name of somebody who is at another event of the same account. */
const ELSEWHERE = "Ottoline";

// Each test takes seats, so each begins with an event of its own.
beforeEach(async () => {
  ({ address, browser } = await visitExampleEvent());
  // A second community under the same account, with a profile of its own. An answer chosen by
  // account alone would carry that name to the browsers, and the first test looks for it there.
  const communityId = "anotherEvent23456";
  getCollection("communities").table.insert({ _id: communityId, accountId: forcedScope.accountId });
  const here = { communityId, membership: { isVisible: true }, personId: "anotherPerson2345" };
  getCollection("people-profiles").table.insert({ _id: "anotherProfile234", firstName: ELSEWHERE, ...here });
});

async function signUp({ page }: Visitor): Promise<void> {
  await page.getByRole("link", { name: "Sign in" }).click();
  await page.getByRole("button", { name: "Sign up" }).click();
  await page.getByLabel("First name").fill("Ada");
  await page.getByLabel("Last name").fill("Byron");
  await page.getByLabel("E-mail").fill("ada@example.com");
  await page.getByLabel("Password").fill("analytical");
  await page.getByRole("button", { name: "Sign up" }).click();
  await page.getByLabel("Job title").fill("Mathematician");
  await page.getByRole("button", { name: "Go on" }).click();
  await page.locator(ACCOUNT_MENU).waitFor();
}

test("a newcomer takes the last free seat before everybody’s eyes, and no browser receives what is not for it", async () => {
  const [newcomer, member, administrator] = await Promise.all([
    Visitor.arrive(),
    Visitor.arrive(),
    Visitor.arrive(),
  ]);
  await signUp(newcomer);
  await Promise.all([member.signIn("maya@example.com"), administrator.signIn("grace@example.com")]);
  await Promise.all([newcomer, member, administrator].map((visitor) => visitor.openAgenda()));
  await newcomer.join(LAST_SEAT);
  await newcomer.sees(LAST_SEAT, "Joined");
  // Nobody touched this page since the agenda opened, so the new text shows that the taken seat
  // has reached it. Only then does the member ask for a place.
  await member.sees(LAST_SEAT, "Join wait list");
  await member.join(LAST_SEAT);
  await member.sees(LAST_SEAT, "On the wait list");
  await administrator.sees(LAST_SEAT, "Join wait list");

  for (const { received, problems } of [newcomer, member, administrator]) {
    const text = received.join("\n");
    expect(problems).toEqual([]);
    // A name that must arrive. Without it, an empty record would pass all the checks for what must
    // be absent.
    expect(text).toContain("Priya");
    expect(text).not.toContain(ELSEWHERE);
    expect(text).not.toMatch(/scrypt|passwordHash/);
  }
  // The member may have it: it was written to her, and her device keeps it for times without a connection.
  for (const { received } of [newcomer, administrator])
    expect(received.join("\n")).not.toContain("drains at our booth");
  // The administrator is left out here, as these names are ruled out only for the other two.
  for (const { received } of [newcomer, member]) expect(received.join("\n")).not.toMatch(/Ellen|Strand/);
});

test("what somebody does without a connection is done once", async () => {
  const talk = "bats and people";
  const member = await Visitor.arrive();
  await member.signIn("maya@example.com");
  await member.openAgenda();
  const { _id: meetingId } = getCollection("meetings").findOne({ name: { $regex: talk } }) ?? {};
  const profile = getCollection("people-profiles").findOne({ firstName: "Maya" });
  // Counts what is stored for this person and session, whatever the screen says.
  const countSeats = () =>
    getCollection("meetings-memberships").find({ meetingId, personId: profile?.personId }).count();
  await member.cutConnection();
  await member.page.getByRole("status").filter({ hasText: "You are offline" }).waitFor();
  await member.join(talk);
  await member.sees(talk, "Joined");
  // The screen already says "Joined" though nothing is stored: so far the device alone knows of
  // it.
  expect(countSeats()).toBe(0);

  // The device keeps it, also when the page is closed.
  await member.page.close();
  // The line is opened before the new page exists, so its first socket is let through. The context
  // is the same, and so is the storage that holds the waiting work.
  member.reconnect();
  member.page = await member.context.newPage();
  await member.open("/my-agenda");
  await member.sees(talk, "Joined");
  // The screen can say "Joined" before the server has stored anything, so the count is asked for
  // until it has gone from 0 to 1.
  await vi.waitFor(() => expect(countSeats()).toBe(1));
  expect(member.problems).toEqual([]);
});

test("a member comes straight to the address of a session", async () => {
  const member = await Visitor.arrive();
  await member.signIn("maya@example.com");
  await member.openAgenda();
  const { page } = member;
  await page.getByRole("link", { name: /bats and people/ }).click();
  const heading = page.getByRole("heading", { name: /bats and people/ });
  await heading.waitFor();
  // Loads the session from its address alone, where the click had come from the agenda of a
  // running page.
  await page.reload();
  await heading.waitFor();
  await page.locator(ACCOUNT_MENU).waitFor();
});

test("whoever goes back to a page that the browser has kept finds it signed out, as they have left the event", async () => {
  const member = await Visitor.arrive();
  await member.signIn("maya@example.com");
  const { page } = member;
  // The function runs in the browser, where imports do not reach, so the key is handed over. A
  // persisted pageshow is what browsers send when they restore a kept page; sent by hand, it needs
  // no real way back.
  await page.evaluate((key) => {
    localStorage.removeItem(key);
    dispatchEvent(new PageTransitionEvent("pageshow", { persisted: true }));
  }, SESSION_KEY);
  await page.locator(ACCOUNT_MENU).waitFor({ state: "detached" });
  expect(member.problems).toEqual([]);
});
