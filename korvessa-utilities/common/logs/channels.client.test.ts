/*
 * Checks in the browser when a debug line reaches the console: in development without a channel
 * list, in production once the public settings name the channel.
 */
import { afterEach, expect, test, vi } from "vitest";

afterEach(() => void vi.restoreAllMocks());

test.each([
  [{ environment: "development" }, 1],
  [{ environment: "production" }, 0],
  [{ environment: "production", packages: { logs: { channels: ["permissions"] } } }, 1],
])("with the settings %j the browser writes %i debug lines", async (settings, expected) => {
  globalThis.korvessaSettings = { public: settings };
  // Forces the import below to evaluate again under this case's settings.
  vi.resetModules();
  const debug = vi.spyOn(console, "debug").mockReturnValue();
  const { logPermissions } = await import("korvessa-utilities/common/logs/permissions");
  logPermissions("denied");
  expect(debug).toHaveBeenCalledTimes(expected);
});
