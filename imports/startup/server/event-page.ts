import { isKnownPlace } from "imports/startup/server/known-places";
import { findPageStyles } from "imports/startup/server/page-styles";
import "korvessa-api/utils/publications/scope/helpers/connection/strategies/host";
import { firstDocuments } from "korvessa-api/publications/first-documents";
import { Viewer } from "korvessa-api/utils/access/viewer";
import { ResultCache } from "korvessa-collections/collections/helpers/result-cache";
import type { Document } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";
import { onPage, type PageSink, toScriptValue } from "korvessa-platform/web/page";
import { presetOf, themeKeyOf, themeWith } from "korvessa-styles/styles/community-theme";
import * as groupHeader from "korvessa-styles/styles/widgets/group-header/default-settings";
import * as mobileHeader from "korvessa-styles/styles/widgets/mobile-header/default-settings";
import { getCombiningColor, getContrast, readableShade } from "korvessa-utilities/common/color";
import { describeEventDays } from "korvessa-utilities/common/date-time/event-days";
import { COMMUNITY_TYPES } from "korvessa-utilities/constants/community-types";
import { textOf } from "korvessa-utilities/common/operation";
import type { Scope } from "korvessa-utilities/common/scoped";
import { withoutLastSlash } from "korvessa-utilities/common/routes";
import { getContext, type PageContext, tryAddTestContext } from "korvessa-utilities/common/ssr";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { isApp } from "korvessa-utilities/lib/app/is-app";
import { preloadData } from "korvessa-utilities/lib/fast-methods/server";
import { encode } from "korvessa-vendor/html-entities";
import { pickBy } from "korvessa-vendor/lodash";
import { darken } from "korvessa-vendor/polished";

const { COMMUNITIES, PAGES, SITES, STYLE_SETTINGS } = COLLECTIONS_NAMES;

const isColor = (value: unknown): value is string =>
  typeof value === "string" && /^(#[0-9a-f]{3,8}|[a-z]+|(rgb|hsl)a?\([\d\s.,%/]+\))$/i.test(value);

/** What the client asks for as soon as it runs. */
const FIRST_MODULES = ["imports/startup/client/start.tsx"];

/** Shows what a community has built of widgets, where its site has a layout for them. */
const WIDGETS_PAGE = "imports/routes/widgets-page.tsx";

/** What the pages on which most visits begin ask for later. */
const SCREENS: Readonly<Record<string, readonly string[]>> = {
  "/": ["korvessa-ui/containers/widgets/buttons-navigation/buttons-navigation.ts"],
  [getUrl("MEETINGS")]: [
    "korvessa-ui/containers/widgets/meetings-list/meetings-list.ts",
    "korvessa-collections/collections/programme.ts",
  ],
};

/**
 * Shown until the client has drawn the first page. It looks as that begins, so that nothing jumps. The first page has its
 * room meanwhile, for its parts to measure themselves before they are seen. On a slow connection a page without texts of
 * its own shows after a while that it is still coming. Until then nothing of that moves: the browser would draw a frame for
 * each step of it, seen or not.
 */
const STYLE = `
body{margin:0;background:var(--event-background);color:var(--event-text);font:1rem/1.5 system-ui,sans-serif}
#static-app header{box-sizing:border-box;height:92.6px;padding:3.1rem max(15px,(100% - 1170px)/2) 0;background:var(--event-header);box-shadow:inset 0 2.5rem rgb(0 0 0/4%);color:var(--event-name);font-weight:700;overflow:hidden;text-overflow:ellipsis;white-space:nowrap}
#static-app main{padding:clamp(2.5rem,1.5rem + 6vw,5.5rem) max(15px,(100% - 1170px)/2);font-size:1.125rem}
#static-app main>*{max-width:40rem;margin:0 0 .75rem}
#static-app main>h1{font-size:clamp(2rem,1.2rem + 4vw,3.5rem);line-height:1.2;text-wrap:balance}
#static-app .on-dark{background-color:var(--event-phone-header)}
#static-app header:only-child::after{content:"";position:fixed;inset:0;width:2rem;height:2rem;margin:auto;border:3px solid var(--event-text);border-top-color:transparent;border-radius:50%;opacity:.6;visibility:hidden;animation:turn 1s linear 2s infinite,late 0s 2s forwards}
@keyframes turn{to{rotate:1turn}}
@keyframes late{to{visibility:visible}}
#static-app{--space-4:16px;--space-7:48px}
#static-app .l-w100{width:100%}
:where(#static-app) :where(h1,h3){margin:0 0 .5em;line-height:1.25;text-wrap:balance}
#static-app~#app:not([style*=block]){position:absolute;inset:0 0 auto;visibility:hidden}
#static-app:has(~#app[style*=block]){display:none}
.app-loading{position:fixed;inset:0;display:grid;place-items:center;text-align:center}
@media(width<48rem){#static-app header{height:3.1rem;padding:.7rem 1rem 0;background:var(--event-phone-header);box-shadow:none;color:var(--event-phone-name);text-align:center}#static-app .sign-in-button{min-height:44px}}
#static-app header:has(~div .sign-in-form){height:66.6px}`;

/** The community's own colours, else those of its theme; its header has the ground that it will have when it is drawn. */
function colorsOf(community: Document, style: Document | undefined): string {
  const changed = style?.["theme"];
  const chosen = isFields(changed) && isFields(changed["colors"]) ? changed["colors"] : {};
  const userThemeSettings = { colors: pickBy(chosen, isColor) };
  const ownStyles = pickBy(isFields(style?.["styles"]) ? style["styles"] : {}, isColor);
  const name = textOf(community, "theme");
  const theme = themeWith(presetOf(name), userThemeSettings);
  const groundOf = (header: typeof groupHeader, isMobile: boolean): string =>
    header[themeKeyOf(name)]({ theme, userThemeSettings, isMobile }).backgroundColor ?? "transparent";
  // The header of wide pages is a shade of the ground that people have set for their event.
  const ground = darken(0.1, ownStyles["backgroundColor"]) ?? groundOf(groupHeader, false);
  const phoneGround = groundOf(mobileHeader, true);
  const { backgroundColor: page = "#ffffff", fontColor = "#000000" } = theme.colors;
  const background = getCombiningColor(ownStyles["backgroundColor"] ?? page, page);
  return Object.entries({
    background,
    text: ownStyles["fontColor"] ?? readableShade(fontColor, background),
    header: ground,
    name: getContrast(ground, { darkColor: "#444" }),
    "phone-header": phoneGround,
    "phone-name": getContrast(phoneGround, { darkColor: "#444" }),
  })
    .map(([name, color]) => `--event-${name}:${color}`)
    .join(";");
}

/**
 * The event as it can be read before any script has run: its name, and at its first address when and where it is, and
 * what it is about. Any other page begins with other texts, and one that begins with a banner or a form shows that.
 */
function describe(community: Document, isHome: boolean, sight = ""): string {
  if (sight) return `<div id="static-app"><header></header>${sight}</div>`;
  const { name = "", description, location, startsAt, endsAt, timeZone, isUSDateFormat } = community;
  if (!isHome) return `<div id="static-app"><header>${encode(String(name))}</header></div>`;
  // The container of an account's events takes place on no day.
  const isContainer = community["type"] === COMMUNITY_TYPES.ACCOUNT_CONTAINER.value;
  const days = isContainer ? "" : describeEventDays({ startsAt, endsAt, timeZone, isUSDateFormat });
  const whenAndWhere = [days, location].filter(Boolean).join(", ");
  const lines = [whenAndWhere, description].filter(Boolean).map((line) => `<p>${encode(String(line))}</p>`);
  return `<div id="static-app"><header></header><main><h1>${encode(String(name))}</h1>${lines.join("")}</main></div>`;
}

/** What all pages of an event begin with, whoever asks for them: what any visitor may read. */
function beginningOf(scope: Scope) {
  const documents = firstDocuments(new Viewer(scope, null));
  const [community] = documents[COMMUNITIES] ?? [];
  if (!community) return undefined;
  const [style] = documents[STYLE_SETTINGS] ?? [];
  let data = "";
  preloadData({ appendToHead: (html) => (data = html) }, documents);
  return {
    community,
    data,
    colors: colorsOf(community, style),
    pages: documents[PAGES] ?? [],
    hasLayout: documents[SITES]?.some((site) => textOf(site, "mainLayoutId")) ?? false,
  };
}

/** Until one of its documents changes. */
const beginnings = new ResultCache<ReturnType<typeof beginningOf>>({
  keyPrefix: "event-pages",
  ignoreAppSettings: true,
});

function addEvent(
  sink: PageSink,
  { community: { _id: communityId, accountId }, ...context }: PageContext,
): void {
  const { siteId, enabledFeatures } = context;
  const scope = { communityId, accountId, siteId };
  const beginning = beginnings.recall(scope, () => beginningOf(scope));
  if (!beginning) return;
  const { community, colors, data, pages, hasLayout } = beginning;
  sink.appendToHead(`<title data-first>${encode(textOf(community, "name") ?? "")}</title>`);
  sink.appendToHead(`<style>:root{${colors}}${STYLE}</style>`);
  sink.appendToHead(
    `<script>korvessaPage = ${toScriptValue({ scope })}; ENABLED_FEATURES = ${toScriptValue(enabledFeatures)}</script>`,
  );
  const { userAgent } = sink.request;
  const path = withoutLastSlash(sink.request.path);
  if (!isKnownPlace(communityId, path)) sink.markMissing();
  const sheets = findPageStyles({ communityId, siteId, path, userAgent, pages });
  if (sheets) sink.appendToHead(sheets.markup);
  sink.appendToHead(data);
  sink.appendToBody(describe(community, path === "/", sheets?.sight));
  for (const module of [...FIRST_MODULES, ...(SCREENS[path] ?? [])]) sink.preload(module);
  if (hasLayout) sink.preload(WIDGETS_PAGE);
}

/** What every page of the two sites begins with. The client counts the first view itself, as it does all others. */
function beginPage(sink: PageSink): void {
  tryAddTestContext(sink);
  const context = getContext(sink, true);
  if (isApp && context) addEvent(sink, context);
}

onPage(beginPage);
