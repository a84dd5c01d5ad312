import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import type * as Axe from "axe-core";
import { beforeAll, expect, test } from "vitest";
import { signIn, visitExampleEvent } from "imports/startup/client/testing/example-event";
import { getCollection } from "korvessa-platform/collection/registry";
import { CONFIGS, getUrl, type SystemPageType } from "korvessa-utilities/constants/system-pages";
import { forcedScope } from "korvessa-utilities/lib/scope/client-scope";

const { communityId } = forcedScope;

/** Signed in, a member is led away from these. */
const FOR_VISITORS: readonly SystemPageType[] = [
  "LOGIN",
  "SIGN_UP",
  "RECOVER_PASSWORD",
  "LOGOUT",
  "REGISTRATION",
];

declare global {
  /** Looks in a page for what keeps people with a screen reader or without a mouse out. */
  var axe: typeof Axe;
}

const { address, browser } = await visitExampleEvent();
const page = await browser.newPage({ viewport: { width: 1280, height: 900 } });
const problems: string[] = [];

/** Takes away what the oldest browsers for which the client is built do not have yet: those of 2023. */
function growOld(): void {
  const lacks: readonly (readonly [object, readonly string[]])[] = [
    [URL, ["canParse", "parse"]],
    [Promise, ["try", "withResolvers"]],
    [Array, ["fromAsync"]],
    [Object, ["groupBy"]],
    [Map, ["groupBy"]],
    [Set.prototype, ["difference", "intersection", "isSubsetOf", "isSupersetOf", "union"]],
    [AbortSignal, ["any"]],
    [window, ["cancelIdleCallback", "requestIdleCallback", "scheduler"]],
  ];
  for (const [holder, names] of lacks) for (const name of names) Reflect.deleteProperty(holder, name);
}

/** The records of the example event with which a page is opened. */
function parametersOf(type: SystemPageType) {
  const isPrivate = type.includes("PRIVATE");
  const isVirtual = type.includes("VIRTUAL");
  const find = { communityId };
  return {
    personId: getCollection("people-profiles").findOne({ ...find, firstName: "Amara" })?.personId,
    organizationId: getCollection("organizations-profiles").findOne(find)?.organizationId,
    meetingId: getCollection("meetings")
      .find({ ...find, isPrivate: isPrivate || { $ne: true } })
      .fetch()
      .find((meeting) => meeting.isVirtual() === isVirtual)?._id,
    surveyInstanceId: getCollection("surveys-instances").findOne(find)?._id,
    campaignRunLogId: getCollection("communication-campaignRunLogs").findOne(find)?._id,
  };
}

/** A speaker has asked the member for two meetings, in a room and on the net. */
function inviteMember(): void {
  const [host, guest] = ["Amara", "Tomás"].map(
    (firstName) => getCollection("people-profiles").findOne({ communityId, firstName })?.personId ?? "",
  );
  const roleOf = (key: "requestor" | "unresponded") => ({
    rolesIds: getCollection("meetings-roles")
      .find({ communityId, key })
      .map(({ _id }) => _id),
  });
  const _peopleRoles = { [host ?? ""]: roleOf("requestor"), [guest ?? ""]: roleOf("unresponded") };
  const startsAt = new Date(Date.now() + 20 * 3_600_000);
  for (const enabledForVirtualVideos of [false, true])
    getCollection("meetings").insert({
      ...{ communityId, name: "A walk along the quay", isPrivate: true, enabledForVirtualVideos },
      ...{ startsAt, duration: 30, _peopleRoles },
    });
}

beforeAll(async () => {
  inviteMember();
  await page.addInitScript(growOld);
  page.on("pageerror", ({ message }) => problems.push(message));
  page.on("console", (line) => line.type() === "error" && problems.push(line.text()));
  await signIn(page, address, "tomas@example.com");
});

/** Until nothing has been drawn anew between several looks. */
async function rest(): Promise<void> {
  await page.getByText("Skip to the content").waitFor({ state: "attached" });
  await page.waitForLoadState("networkidle");
  let before = -1;
  let calm = 0;
  await expect
    .poll(
      async () => {
        const now = await page.evaluate(() => document.querySelectorAll("*").length);
        calm = now === before ? calm + 1 : 0;
        before = now;
        return calm;
      },
      { interval: 200 },
    )
    .toBeGreaterThanOrEqual(5);
}

const axeSource = readFileSync(createRequire(import.meta.url).resolve("axe-core/axe.min.js"), "utf8");

/** What keeps somebody from using the page with a screen reader or the keyboard. Colours are the event's own. */
async function findBarriers(): Promise<string[]> {
  await page.evaluate(axeSource);
  return page.evaluate(async () => {
    const { violations } = await globalThis.axe.run({ rules: { "color-contrast": { enabled: false } } });
    return violations
      .filter(({ impact }) => impact === "serious" || impact === "critical")
      .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html.slice(0, 150)).join(" ")}`);
  });
}

/** What is there, but nobody can read or press: its box cuts it off and does not scroll, or it lies under something. */
const findOutOfReach = (): Promise<string[]> =>
  page.evaluate(() => {
    const findSeen = (selector: string): HTMLElement[] =>
      [...document.querySelectorAll<HTMLElement>(selector)].filter(
        (element) =>
          element.checkVisibility({ visibilityProperty: true }) &&
          !element.closest("[aria-hidden=true], svg, video"),
      );
    const cutsOff = (box: HTMLElement): boolean => {
      const { overflowY, textOverflow, display } = getComputedStyle(box);
      // Texts that end in "…" say themselves that they go on.
      const isShortened = textOverflow === "ellipsis" || display === "-webkit-box";
      const isBox = /hidden|clip/.test(overflowY) && box.clientHeight > 60;
      return isBox && !isShortened && box.scrollHeight > box.clientHeight + 24 && box.innerText.trim() !== "";
    };
    const isCovered = (control: HTMLElement): boolean => {
      // Maps and slides are moved by their readers.
      if (control.matches(":disabled, .leaflet-container *, .slick-slider *")) return false;
      control.scrollIntoView({ block: "center", inline: "nearest", behavior: "instant" });
      const { left, top, width, height } = control.getBoundingClientRect();
      const hit = document.elementFromPoint(left + width / 2, top + height / 2);
      return Boolean(hit && width > 8 && height > 8 && !control.contains(hit) && !hit.contains(control));
    };
    const describe = (what: string) => (element: HTMLElement) =>
      `${what}: ${element.className} "${element.innerText.trim().slice(0, 80)}"`;
    return [
      ...findSeen("#app *").filter(cutsOff).map(describe("cuts off")),
      ...findSeen("#app :is(button, a[href])").filter(isCovered).map(describe("is covered")),
    ];
  });

const TYPES = Object.keys(CONFIGS).filter((type): type is SystemPageType => type in CONFIGS);

test.each(["HOME" as const, ...TYPES.filter((type) => !FOR_VISITORS.includes(type))])(
  "the page %s is whole",
  async (type) => {
    problems.length = 0;
    const path = type === "HOME" ? "/" : getUrl(type, parametersOf(type));
    await page.goto(address + path);
    await rest();
    const text = await page.innerText("body");
    expect.soft(text).not.toMatch(/could not be shown|page is not there|permission/i);
    expect.soft(await findBarriers()).toEqual([]);
    expect.soft(await findOutOfReach()).toEqual([]);
    expect(problems).toEqual([]);
  },
);

test.each([
  ["See the agenda", "/meetings"],
  ["Open the floor plan", "/maps"],
])("the call to action %j leads to %s", async (name, path) => {
  await page.goto(`${address}/good-to-know`);
  await expect.poll(() => page.getByRole("link", { name }).getAttribute("href")).toBe(path);
});
