/*
 * Checks against an embedded store that the host decides the community when the client names none,
 * that a named community goes before it, and that a running computation follows when a domain
 * moves from one community to another.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import "korvessa-collections/collections/sites/sites";
import { CommunitiesCollection } from "korvessa-collections/collections/communities/communities";
import { autorun } from "korvessa-platform/reactivity/computation";
import { embeddedStore } from "korvessa-platform/store/testing";
import { resolveScope } from "korvessa-api/utils/publications/scope/scope";

// Hoisted above the imports, so that the settings are there when the imported modules load.
vi.hoisted(() => {
  globalThis.korvessaSettings = { public: { isApp: true, appHost: "http://events.example" } };
});

test("who names no community gets that of the host, also when the host comes to lead elsewhere", async () => {
  embeddedStore();
  const { table } = CommunitiesCollection;
  for (const _id of ["old", "new"]) table.insert({ _id, accountId: "a", slug: _id });
  table.update({ _id: "old" }, { $set: { domain: "www.fair.example" } });
  const connection = { httpHeaders: { host: "www.fair.example" } };

  const seen: unknown[] = [];
  const subscription = autorun(() => void seen.push(resolveScope({}, connection).communityId));
  onTestFinished(() => subscription.stop());
  expect(resolveScope({ communityId: "new" }, connection)).toMatchObject({ communityId: "new" });

  // The domain leaves the old community before the new one takes it, so the two do not hold it at
  // once.
  table.update({ _id: "old" }, { $unset: { domain: "" } });
  table.update({ _id: "new" }, { $set: { domain: "www.fair.example" } });
  await vi.waitFor(() => expect(seen.at(-1)).toBe("new"));
  expect(seen[0]).toBe("old");
  expect(resolveScope({}, connection)).toMatchObject({ communityId: "new" });
});
