/*
 * Puts one user for each case into the store, runs the migration twice and asks whose address is
 * then in doubt. The second run must change nothing.
 */
import "korvessa-collections/collections";
import { doubtOldPasswords } from "imports/startup/server/migrations/doubt-old-passwords";
import { doubtOf } from "korvessa-platform/accounts/owner";
import { getCollection } from "korvessa-platform/collection/registry";
import { testStore } from "korvessa-platform/store/testing";
import { expect, test } from "vitest";

test("who had signed up before anybody asked stays signed in, until they administer an event", async () => {
  const store = testStore();
  const users = getCollection("users").table;
  const services = { password: { hash: "a hash" } };
  const emails = [{ address: "ada@fair.example" }];
  for (const _id of ["signed up", "by a mail", "head"])
    users.insert({ _id, accountId: "a", emails, services });
  users.insert({ _id: "invited", accountId: "a", emails });
  // The second address outweighs the used token that this user gets below: a mail proves the first
  // address only.
  users.insert({ _id: "two", accountId: "a", emails: [...emails, { address: "eve@fair.example" }] });
  users.update({ _id: "head" }, { $set: { isSupervisor: true } });
  const tokens = getCollection("password-reset-tokens").table;
  for (const userId of ["by a mail", "two"]) tokens.insert({ _id: userId, userId, usedAt: new Date() });
  // A token without usedAt was asked for but never used, so it proves nothing and "signed up"
  // stays in doubt.
  tokens.insert({ _id: "asked for", userId: "signed up" });
  await doubtOldPasswords.run(store);
  await doubtOldPasswords.run(store);
  const doubted = (isAdministrator: boolean) =>
    users
      .find({ selector: {} })
      .flatMap(({ _id }) => (doubtOf(_id, "ada@fair.example", isAdministrator) ? _id : []));
  // A slight doubt counts for administrators only. "by a mail" is proven, "head" is a supervisor
  // already, and "invited" has neither a password nor a second address.
  expect([doubted(false), doubted(true)]).toEqual([[], ["signed up", "two"]]);
});
