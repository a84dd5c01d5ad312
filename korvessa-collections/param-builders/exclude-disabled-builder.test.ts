/*
 * Checks which communities each kind of site finds. Each case sets the global settings, loads the
 * builder afresh and runs its selector over plain objects.
 */
import { afterAll, expect, test, vi } from "vitest";
import { matches } from "korvessa-platform/documents/selector";
import type { SettingsObject } from "korvessa-platform/settings";

/**
 * The two moved ones have an address for different sites, so a mix-up of app and admin would show.
 */
const communities = {
  open: {},
  moved: { disabledAt: new Date(), rerouteUrl: "https://x.org" },
  movedAdmin: { disabledAt: new Date(), rerouteAdminUrl: "https://x.org" },
  closed: { disabledAt: new Date() },
};
const everything = Object.keys(communities);

afterAll(() => void (globalThis.korvessaSettings = undefined));

// For the API site no address condition applies, so the rerouted branch is an empty selector and
// matches even `closed`.
test.each<[SettingsObject, object, string[]]>([
  [{ isApp: true }, {}, ["open"]],
  [{ isApp: true }, { reroute: true }, ["open", "moved"]],
  [{ isAdmin: true }, { reroute: true }, ["open", "movedAdmin"]],
  [{ isApi: true }, { reroute: true }, everything],
  [{ isSupervisor: true }, {}, everything],
  [{ isSupervisor: true }, { excludeDisabled: true }, ["open"]],
])("a site with %j and the terms %j finds %j", async (settings, terms, found) => {
  globalThis.korvessaSettings = { public: settings };
  // The builder reads the settings once, as its module loads; without the reset, later cases would
  // run with those of the first.
  vi.resetModules();
  const { excludeDisabledBuilder } =
    await import("korvessa-collections/param-builders/exclude-disabled-builder");
  const selector = excludeDisabledBuilder({ ...terms }) || {};
  // Names come out in the order of `communities`, so the expected lists must keep it.
  expect(Object.entries(communities).flatMap(([name, one]) => (matches(selector, one) ? name : []))).toEqual(
    found,
  );
});
