import type { SettingsObject, SettingsValue } from "korvessa-platform/settings";
import { hostNameOf } from "korvessa-utilities/lib/host-name";

/** The first part of the example event's host name. */
export const EXAMPLE_SLUG = "harbour";

/** The example event's host below that of a site, whose address a setting holds. */
const exampleHostBelow = (site: SettingsValue | undefined): string =>
  `${EXAMPLE_SLUG}.${(typeof site === "string" && hostNameOf(site)) || "localhost"}`;

/**
 * The settings by which the example event answers at every address of a developer's machine that no event has:
 * "localhost", its number, its name in the network.
 */
export const exampleHosts = ({ appHost, adminHost }: SettingsObject): SettingsObject => ({
  realEventAppHost: "//",
  fixedEventAppHost: exampleHostBelow(appHost),
  fixedAdminHost: exampleHostBelow(adminHost),
});
