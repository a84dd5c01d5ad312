/*
 * Measures how much longer the permission rules take than one prepared SQL query to say which of
 * 80 targets a person may read. `fill` writes one community with its default rules and 10,000
 * people into the store, and copies what the query needs into plain tables. `measure` then puts
 * the same questions to both sides, insists on equal answers, times them and returns the median
 * ratio. The copy has to come after the default rules are made, because it reads the roles and
 * rules back from the store.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { getCollection } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { median } from "korvessa-platform/testing/measuring";
import { randomId } from "korvessa-platform/random";
import { openStore } from "korvessa-platform/store/store";
import "korvessa-collections/collections";
import { permissions as creators } from "korvessa-collections/collections/communities/data-creators/defaults/permissions/permissions";
import { ALL_COMMUNITY_FEATURES_VALUES } from "korvessa-utilities/constants/community-features";
import { CRUD, SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { valuesOf } from "korvessa-utilities/constants/table";
import { times } from "korvessa-vendor/lodash";
import { Database } from "korvessa-vendor/libsql";

const PEOPLE = 10_000;
const WIDGETS = 80;
const ROUNDS = 40;

const TABLES = `PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;
  CREATE TABLE profiles (user TEXT, community TEXT, id TEXT, PRIMARY KEY (user, community)) WITHOUT ROWID;
  CREATE TABLE held (profile TEXT, role TEXT, PRIMARY KEY (profile, role)) WITHOUT ROWID;
  CREATE TABLE roles (community TEXT, name TEXT, id TEXT, PRIMARY KEY (community, name)) WITHOUT ROWID;
  CREATE TABLE rules (source TEXT, target TEXT, action TEXT, allows INTEGER, condition TEXT);
  CREATE INDEX bySource ON rules (source, target, action);`;

/** Allowed when a rule allows it and none forbids it: the least of them decides. */
const CHECK = `SELECT min(allows) FROM profiles
  JOIN held ON held.profile = profiles.id
  JOIN roles ON roles.community = profiles.community AND roles.name IN (?, 'all')
  JOIN rules ON rules.source = held.role AND rules.target = roles.id
  WHERE profiles.user = ? AND profiles.community = ? AND rules.action = ? AND condition IS NULL`;

/** An event with its default rules and all its people, in the store and in tables made for this one question. */
function fill(database: Database) {
  const communityId = randomId();
  getCollection("communities").table.insert({ _id: communityId, features: ALL_COMMUNITY_FEATURES_VALUES });
  for (const create of creators) create({ communityId });
  const rolesIds = [SOURCE_ROLES.ATTENDEE, SOURCE_ROLES.NO_ROLE].map((name) =>
    getCollection("permissions-roles").findOrCreate({ communityId, name }),
  );
  const users = times(PEOPLE, () => {
    const [userId, personId, _id] = [randomId(), randomId(), randomId()];
    getCollection("people").table.insert({ _id: personId, userId });
    getCollection("people-profiles").table.insert({ _id, personId, communityId, rolesIds });
    database.prepare("INSERT INTO profiles VALUES (?, ?, ?)").run([userId, communityId, _id]);
    for (const role of rolesIds) database.prepare("INSERT INTO held VALUES (?, ?)").run([_id, role]);
    return userId;
  });
  // Read after the creators and `findOrCreate` have run, so that the roles they made are copied
  // too.
  for (const { _id, name = "" } of getCollection("permissions-roles").find({ communityId }).fetch())
    database.prepare("INSERT INTO roles VALUES (?, ?, ?)").run([communityId, name, _id]);
  // One row for each combination: a rule with 2 sources, 3 targets and 2 actions becomes 12 rows,
  // with 1 for `can` and 0 for `cannot`.
  const insert = database.prepare("INSERT INTO rules VALUES (?, ?, ?, ?, ?)");
  for (const rule of getCollection("permissions").find({ communityId }).fetch())
    for (const source of rule.sourceIds)
      for (const target of rule.targetIds)
        for (const action of rule.can ?? rule.cannot ?? [])
          insert.run([source, target, action, rule.can ? 1 : 0, rule.when ?? null]);
  return { communityId, users };
}

export const benches = [
  {
    name: "what somebody may see of a page with 80 widgets ÷ the same by hand-written SQL",
    goal: 1.5,
    atMost: true,
    async measure(): Promise<number> {
      const folder = mkdtempSync(join(tmpdir(), "korvessa-bench-"));
      const store = openStore({ folder });
      keepDocumentsIn(store);
      const database = new Database(join(folder, "plain.db"));
      // The transaction stays open while `fill` runs, so that its many thousand inserts are
      // committed together.
      database.exec(`${TABLES} BEGIN`);
      const { communityId, users } = store.atomic(() => fill(database));
      database.exec("COMMIT");
      await new Promise((resolve) => void setTimeout(resolve, 10));

      const permissions = getCollection("permissions");
      const statement = database.prepare(CHECK).raw();
      // The first 40 target names, twice over: number 45 asks for the same target as number 5.
      const targets = times(WIDGETS, (number) => valuesOf(TARGET_ROLES)[number % 40] ?? "");
      const action = CRUD.READ;
      const byRules = (source: string) =>
        targets.filter((target) => permissions.can({ communityId, source, action, target }));
      // A raw row is an array, so [1] reads as "1", [0] as "0" and [null], when no rule matched,
      // as an empty string. One forbidding rule among allowing ones makes the minimum 0.
      const byHand = (source: string) =>
        targets.filter((target) => String(statement.get([target, source, communityId, action])) === "1");
      const time = (work: () => unknown): number => {
        const begin = performance.now();
        work();
        return performance.now() - begin;
      };
      // Steps of 97 pick a different person in each round; the last is number 39 × 97 = 3783, well
      // within the 10,000.
      const ratios = times(ROUNDS, (round) => {
        const source = users[round * 97] ?? "";
        // Besides comparing, this asks both sides once before the clock starts, so the timed calls
        // are repeats for the same person.
        if (byRules(source).join() !== byHand(source).join()) throw new Error("The two answers differ");
        return time(() => byRules(source)) / time(() => byHand(source));
      });
      // Both databases lie in the folder, so they are closed before it is deleted.
      database.close();
      await store.close();
      rmSync(folder, { recursive: true });
      return median(ratios);
    },
  },
];
