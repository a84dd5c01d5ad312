import { equals } from "korvessa-platform/ejson";
import { Dependency } from "korvessa-platform/reactivity/computation";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";

declare global {
  /** What the community has switched on; the page or the first data say so. */
  var ENABLED_FEATURES: readonly string[] | undefined;
}

/** Under this name a phone keeps them, for a start without a connection. */
const KEY = "enabledFeatures";

const features = new Dependency();

let hasDatabase = true;

/** Whether members work without a connection: their community wants it, and the device can. A reactive source. */
export function isOfflineEnabled(): boolean {
  features.depend();
  return hasDatabase && Boolean(globalThis.ENABLED_FEATURES?.includes(COMMUNITY_FEATURES.OFFLINE.value));
}

/** The browser opens no database, as without room: the page goes on with what it has, and tries to connect again. */
export function noteNoDatabase(): void {
  hasDatabase = false;
  features.changed();
}

function enable(names: readonly string[]): void {
  if (equals(globalThis.ENABLED_FEATURES, names)) return;
  globalThis.ENABLED_FEATURES = names;
  features.changed();
}

/** Takes over what a community has switched on, as its record says. */
export function enableFeaturesOf(community: Readonly<{ features?: readonly string[] | null }>): void {
  const names = community.features ?? [];
  enable(names);
  if (isCordova()) localStorage.setItem(KEY, JSON.stringify(names));
}

/** A phone's page knows nothing of its community. Until that is there, what was switched on the last time holds. */
export function recallFeatures(): void {
  const names: unknown = JSON.parse(localStorage.getItem(KEY) ?? "null");
  if (Array.isArray(names)) enable(names.filter((name) => typeof name === "string"));
}
