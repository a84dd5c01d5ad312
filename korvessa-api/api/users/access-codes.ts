import { setTimeout as wait } from "node:timers/promises";
import { isSignedInElsewhere } from "korvessa-api/utils/access/callers";
import { isKeptFrom } from "korvessa-api/utils/access/kept-for-owner";
import { Viewer } from "korvessa-api/utils/access/viewer";
import { resolveScope } from "korvessa-api/utils/publications/scope/scope";
import { requireAccessCode } from "korvessa-collections/collections/users/sign-up";
import type Community from "korvessa-collections/models/communities/community";
import { onLogin } from "korvessa-platform/accounts/login";
import { MethodError } from "korvessa-platform/errors";
import { TRY_LATER } from "korvessa-platform/methods/caller-error";
import type { Connection } from "korvessa-platform/methods/invocation";
import { logRefusal, RateLimit } from "korvessa-platform/rate-limit";
import { turnsOfTheirOwn } from "korvessa-platform/turns";
import { minBy } from "korvessa-vendor/lodash";

/*
 * Where many access codes were wrong, the next ones wait, by network address and event. Where members are, as in a hall, a
 * connection has one looked at in half a minute: nobody waits for others, however many guess. Elsewhere all connections
 * together have one looked at in a second.
 */

const SECOND = 1000;
const PAUSE = 30 * SECOND;
const DAY = 24 * 60 * 60 * SECOND;

const wrongCodes = new RateLimit("wrong access code", 300);

/** Where a member of an event has signed in within a day. The first one is enough. */
const members = new RateLimit("member at a network address", 1, DAY);

const placeOf = ({ clientAddress }: Connection, communityId: string): string =>
  `${clientAddress} ${communityId}`;

onLogin(({ userId, realm, mailedTo, connection, options }) => {
  const scope = resolveScope(options, connection);
  const { communityId } = scope;
  if (!connection || !communityId || !new Viewer(scope, userId).isMember) return;
  const isVisitor =
    isSignedInElsewhere({ realm }, communityId) || isKeptFrom(userId, communityId, () => ({ mailedTo }));
  if (!isVisitor) members.take(placeOf(connection, communityId));
});

type Waiting = Readonly<{ until: number; look: () => void }>;

/** Those who wait where no member is. */
const lines = new Map<string, Set<Waiting>>();

/** Whoever has waited longest comes first. */
async function lookInTurn(place: string, line: Set<Waiting>): Promise<void> {
  lines.set(place, line);
  for (; line.size > 0; await wait(SECOND)) minBy([...line], "until")?.look();
  lines.delete(place);
}

/** How long somebody had still to wait when their connection was lost, by their address: with the next one they go on. */
const rests = new Map<string, number>();

function keepRest(email: string, rest: number): void {
  rests.set(email, rest);
  // A later loss has its own time.
  setTimeout(() => rests.get(email) === rest && rests.delete(email), PAUSE).unref();
}

/** Answers whether their turn in the line has come before the time was over. */
const waitIn = (line: Set<Waiting>, until: number, connection: Connection, email: string): Promise<boolean> =>
  new Promise((resolve, reject) => {
    const end = (isTurn: boolean): void => {
      clearTimeout(timer);
      line.delete(waiting);
      resolve(isTurn);
    };
    const timer = setTimeout(end, until - Date.now(), false);
    const waiting = { until, look: () => end(true) };
    line.add(waiting);
    connection.onClose(() => {
      if (!line.delete(waiting)) return;
      clearTimeout(timer);
      keepRest(email, until - Date.now());
      // A page that has only lost its connection asks again.
      reject(new MethodError(TRY_LATER, "Nobody waits for the answer any more"));
    });
  });

/** What many have waited for comes at the same moment. */
const ownTurn = turnsOfTheirOwn();

const nextLooks = new WeakMap<Connection, number>();

/** Right codes wait like wrong ones: who breaks off and comes back has learned nothing, and waits for the rest. */
async function untilLook(place: string, connection: Connection, email: string): Promise<void> {
  const now = Date.now();
  const next = nextLooks.get(connection) ?? connection.openedAt + PAUSE;
  // A page waits for one answer. What a program has wait by the thousand takes up the time of everybody else.
  if (next > now + PAUSE)
    throw new MethodError("too-many-requests", "Please wait until your last access code has been looked at.");
  const areMembersHere = !members.allows(place);
  const own = areMembersHere ? Math.max(next, wrongCodes.countedAt(place) + PAUSE) : now + PAUSE;
  const until = Math.max(now, Math.min(own, now + (rests.get(email) ?? Infinity)));
  rests.delete(email);
  nextLooks.set(connection, until + PAUSE);
  const line = (areMembersHere ? undefined : lines.get(place)) ?? new Set();
  const turn = waitIn(line, until, connection, email);
  if (!areMembersHere && !lines.has(place)) void lookInTurn(place, line);
  const isTurn = await turn;
  nextLooks.set(connection, Date.now() + PAUSE);
  await ownTurn();
  // The first of them may have come meanwhile.
  if (!isTurn && !areMembersHere && members.allows(place))
    throw new MethodError(
      "too-many-requests",
      "Too many access codes are being tried at your network: yours was not looked at. Please use another one, such as your phone's own.",
    );
}

/** Throws unless this is the event's access code, or it has none. */
export async function checkAccessCode(
  community: Community,
  { email, signUpAccessCode }: Readonly<{ email: string; signUpAccessCode?: string | null | undefined }>,
  connection: Connection | null,
): Promise<void> {
  const place = connection ? placeOf(connection, community._id) : "";
  if (connection && !wrongCodes.allows(place)) {
    logRefusal("Access codes wait after too many wrong ones", `from ${connection.clientAddress}`);
    await untilLook(place, connection, email);
  }
  try {
    requireAccessCode(community, signUpAccessCode);
  } catch (error) {
    wrongCodes.take(place);
    throw error;
  }
}
