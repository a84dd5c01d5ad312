import "korvessa-collections/collections";
import { doubtOldPasswords } from "imports/startup/server/migrations/doubt-old-passwords";
import { leaveToOwner } from "korvessa-platform/accounts/owner";
import { getCollection } from "korvessa-platform/collection/registry";
import { testStore } from "korvessa-platform/store/testing";
import { expect, test } from "vitest";

test("who had signed up before anybody asked stays signed in, until they administer an event", async () => {
  const store = testStore();
  const users = getCollection("users").table;
  const services = { password: { hash: "a hash" } };
  for (const _id of ["signed up", "by a mail", "head"]) users.insert({ _id, accountId: "a", services });
  users.insert({ _id: "invited", accountId: "a" });
  users.update({ _id: "head" }, { $set: { isSupervisor: true } });
  const tokens = getCollection("password-reset-tokens").table;
  tokens.insert({ _id: "used", userId: "by a mail", usedAt: new Date() });
  tokens.insert({ _id: "asked for", userId: "signed up" });
  await doubtOldPasswords.run(store);
  await doubtOldPasswords.run(store);
  const ends = (isAdministrator: boolean) =>
    users.find({ selector: {} }).flatMap(({ _id }) => (leaveToOwner(_id, { isAdministrator }) ? _id : []));
  expect([ends(false), ends(true), ends(true)]).toEqual([[], ["signed up"], []]);
});
