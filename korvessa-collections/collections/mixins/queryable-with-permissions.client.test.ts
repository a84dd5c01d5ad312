/*
 * Draws one attendee's list of profiles inside an `autorun` and checks that it follows the
 * documents on which permission depends. Each run adds its result to `seen`, so the last entry is
 * what the user has on screen. The documents go into the tables one at a time, and `flush`
 * finishes a due rerun before `seen` is read again.
 */
import { Cache } from "korvessa-platform/cache/cache";
import { getCollection } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { runFor } from "korvessa-platform/methods/invocation";
import { randomId } from "korvessa-platform/random";
import { autorun, flush } from "korvessa-platform/reactivity/computation";
import "korvessa-collections/collections";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS } from "korvessa-utilities/constants/permissions";
import { expect, test, vi } from "vitest";

// Hoisted above the imports, so that the modules find this setting when they load.
vi.hoisted(() => (globalThis.korvessaSettings = { public: { isApp: true } }));

const [communityId, userId, personId, attendee] = [randomId(), randomId(), randomId(), randomId()];

/** What the server sends, in the order in which it may arrive. */
const arriving = {
  [COLLECTIONS_NAMES.PEOPLE_PROFILES]: {
    _id: randomId(),
    personId,
    communityId,
    rolesIds: [attendee],
    firstName: "Ada",
  },
  [COLLECTIONS_NAMES.PERMISSIONS]: {
    _id: randomId(),
    communityId,
    group: GROUPS.PEOPLE_PROFILES,
    can: [CRUD.READ],
    sourceIds: [attendee],
    targetIds: [attendee],
  },
  [COLLECTIONS_NAMES.PEOPLE]: { _id: personId, userId },
  [COLLECTIONS_NAMES.PERMISSIONS_ROLES]: { _id: attendee, communityId, name: "attendee" },
};

test("a list that was drawn before the rules arrived fills when they do, and empties when one goes", () => {
  keepDocumentsIn(new Cache());
  vi.spyOn(console, "log").mockReturnValue(undefined);
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  const seen: (string | undefined)[][] = [];
  // `runFor` stands inside the `autorun`, so a rerun has the same user as the first run.
  const list = autorun(() =>
    runFor({ userId, connection: null }, () => {
      seen.push(profiles.findBy("search", { communityId }).map(({ firstName }) => firstName));
    }),
  );
  for (const [name, document] of Object.entries(arriving)) {
    // Checked with none, one, two and three of the four documents present: "Ada" may appear only
    // after the role, which comes last.
    expect(seen.at(-1)).toEqual([]);
    getCollection(name).table.insert(document);
    flush();
  }
  expect(seen.at(-1)).toEqual(["Ada"]);
  getCollection(COLLECTIONS_NAMES.PERMISSIONS).table.remove({});
  flush();
  expect(seen.at(-1)).toEqual([]);
  list.stop();
});
