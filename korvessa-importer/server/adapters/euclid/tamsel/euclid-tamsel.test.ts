/*
 * Checks the adapter against an imitated service that grants a token first and lists attendees
 * only to those who show it. One test goes through the whole import; the other calls the token
 * helper alone, in freshly loaded modules, to see what it logs.
 */
import { fetchFrom } from "korvessa-importer/server/adapters/testing/fetch-from";
import { Refusal, startOutsideSystem } from "korvessa-importer/server/adapters/testing/outside-system";
import { expect, test, vi } from "vitest";

const settings = { clientId: "app", clientSecret: "s/1", event: "E7" };
const rows = Array.from({ length: 12 }, (_, id) => ({ id, contact: { email: `${id}@example.org` } }));

const startEuclid = () =>
  startOutsideSystem(({ path, headers }) => {
    // Only the encoded slash matches. A secret put into the path as it stands would get `{}`,
    // which holds no token.
    if (path.startsWith("/api/authorize/"))
      return path === "/api/authorize/app/s%2F1" ? { access_token: "T" } : {};
    if (headers["authorization"] !== "oauth_token=T") throw new Refusal(401);
    // An answer without `rows` must fail the import, whereas the empty `rows` of event E8 are a
    // valid list of nobody.
    if (path === "/api/eventAttendees/E9") return { error: "BUSY" };
    return path === "/api/eventAttendees/E7" ? { rows } : { rows: [] };
  }, "euclidTamsel");

test("the attendees of the event are read as they are, a trial takes ten", async () => {
  await startEuclid();
  const read = async (given: object) => (await fetchFrom("EUCLID_TAMSEL", "People", given)).jsonArray;
  expect(await read({ settings })).toEqual(rows);
  expect(await read({ settings, isTest: true })).toEqual(rows.slice(0, 10));
  expect(await read({ settings: { ...settings, event: "E8" } })).toEqual([]);
  const busy = { settings: { ...settings, event: "E9" } };
  await expect(read(busy)).rejects.toMatchObject({ detail: expect.stringContaining("BUSY") });
  await expect(read({ settings: { ...settings, clientSecret: "old" } })).rejects.toThrow(
    "Authentication token failed",
  );
});

test("the secret in the address does not reach the log", async () => {
  const { root } = await startEuclid();
  const write = vi.spyOn(console, "debug").mockReturnValue(undefined);
  vi.resetModules();
  const { settings: fresh } = await import("korvessa-platform/settings");
  // The helpers imported below use this new copy of the settings, so the address and the log
  // channel must be set on it before they load.
  Object.assign(fresh.public, {
    addresses: { euclidTamsel: root },
    packages: { logs: { channels: ["importer"] } },
  });
  const { getAccessToken } = await import("korvessa-importer/server/adapters/euclid/tamsel/helpers");
  expect(await getAccessToken("app", "s/1")).toBe("T");
  const lines = JSON.stringify(write.mock.calls);
  // Shows that the request was logged at all; without this, the next check would also pass on an
  // empty log.
  expect(lines).toContain("GET 127.0.0.1");
  expect(lines).not.toContain("s%2F1");
});
