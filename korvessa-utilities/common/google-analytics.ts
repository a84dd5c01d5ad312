import { isServer } from "korvessa-platform/environment";
import { setting, settings } from "korvessa-platform/settings";
import { _console } from "korvessa-utilities/common/console";
import { logAnalytics } from "korvessa-utilities/common/logs/analytics";
import { serviceAddress } from "korvessa-utilities/constants/service-address";

declare global {
  /** The page's tag function, once the analytics script has installed it. */
  var gtag: ((kind: string, ...values: unknown[]) => void) | undefined;
}

type AnalyticsCommunity = Readonly<{ gaWebPropertyId?: string | null; gaPrimaryDomain?: string | null }>;

const analytics = (name: string) => setting(`analyticsSettings.GoogleAnalytics.${name}`, settings.public);
const toText = (value: unknown): string => (typeof value === "string" ? value : "");

const trackingId = toText(analytics("trackingId"));
const fallbackTrackingId = toText(analytics("fallbackTrackingId"));
const loadedId = analytics("fallbackEnabled") ? fallbackTrackingId : trackingId;

const TAG_LIBRARY = serviceAddress("analytics", "https://www.googletagmanager.com/gtag/js");

/** Whether the page has the library already, perhaps from the server or by the tag manager. */
const isLoaded = (): boolean =>
  Array.from(document.scripts).some(
    ({ src }) => src.includes("googletagmanager") || src.startsWith(TAG_LIBRARY),
  );

const libraryOf = (id: string): string => `${TAG_LIBRARY}?id=${encodeURIComponent(id)}`;

/** A value within a script: no text in it can end the script or its element. */
const literal = (value: unknown): string =>
  JSON.stringify(value)
    .replace(/</g, "\\u003c")
    .replace(/\u2028/g, "\\u2028")
    .replace(/\u2029/g, "\\u2029");

const callTag = (...values: unknown[]): string => `gtag(${values.map(literal).join(", ")})`;

const SET_UP = `window.dataLayer = window.dataLayer || [];
function gtag(){dataLayer.push(arguments);}
gtag("js", new Date());`;

const propertyIds = (community: AnalyticsCommunity | null | undefined): string[] =>
  [fallbackTrackingId, trackingId, community?.gaWebPropertyId ?? ""].filter((id) => id !== "");

/** Whether anybody measures visits here: without a property nothing is missing when the page has no tag. */
let isWanted = propertyIds(null).length > 0;

/** Loads the tag library for the deployment's and the community's properties, once in a page. */
export function loadGoogleAnalytics(community?: AnalyticsCommunity | null): boolean {
  const ids = propertyIds(community);
  isWanted ||= ids.length > 0;
  const id = loadedId || ids[0];
  if (isServer || !id || isLoaded()) return false;

  const library = document.createElement("script");
  library.async = true;
  library.src = libraryOf(id);

  const configurations = ids.map((property) =>
    callTag("config", property, { transport_type: "beacon", send_page_view: false }),
  );
  const domain = community?.gaPrimaryDomain;
  const setUp = document.createElement("script");
  setUp.textContent = [
    SET_UP,
    `${configurations.join(",\n")};`,
    domain ? `${callTag("set", "linker", { domains: [domain] })};` : "",
  ].join("\n");
  document.head.append(library, setUp);
  return true;
}

/** The same for a page that the server makes, which counts its own view. */
export function addGoogleAnalyticsScript(sink: Readonly<{ appendToHead(html: string): void }>): void {
  if (!trackingId) return;
  sink.appendToHead(`<!-- Global site tag (gtag.js) - Google Analytics -->
<script async src="${libraryOf(trackingId)}"></script>
<script>
${SET_UP}
${callTag("config", trackingId, { transport_type: "beacon" })};
</script>`);
}

function send(logged: string, kind: string, ...values: unknown[]): void {
  logAnalytics(logged, ...values);
  if (globalThis.gtag) globalThis.gtag(kind, ...values);
  else if (isWanted) _console.warn("googleAnalytics is not available");
}

export function sendConfigToAnalytics(
  { community }: Readonly<{ community?: AnalyticsCommunity | null }>,
  configuration: unknown,
  options?: unknown,
): void {
  for (const id of propertyIds(community)) send("config", "config", id, configuration, options);
}

export function setUserToAnalytics(userId: string): void {
  send("setUser", "set", { user_id: userId });
  send("setUser", "set", "userId", userId);
}

export function setDimensionsToAnalytics(dimensions: Readonly<Record<string, unknown>>): void {
  for (const [name, value] of Object.entries(dimensions)) send("set", "set", name, value);
}

export const sendEventToAnalytics = (action: string, parameters?: unknown): void =>
  send("event", "event", action, parameters);
