/*
 * Answers requests for the web app manifest of the event to which the request's host belongs. The
 * host leads to a community, whose name, colours and icon are put into the manifest as they are at
 * that moment. A host without an event gets a 404.
 */
import findScopeByHost from "korvessa-api/utils/publications/scope/helpers/connection/strategies/host";
import { getCollection } from "korvessa-platform/collection/registry";
import { respond, respondText } from "korvessa-platform/web/respond";
import { route } from "korvessa-platform/web/routes";
import { presetOf, themeWith } from "korvessa-styles/styles/community-theme";
import { cropImage } from "korvessa-utilities/common/images";
import { findStyledCommunity } from "korvessa-utilities/common/styles";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FIELDS_PWA } from "korvessa-utilities/constants/pwa";

/**
 * Makes a projection out of the list, with 1 for each field. What manifestFor reads of the
 * community has to be in that list.
 */
const FIELDS = Object.fromEntries(COMMUNITY_FIELDS_PWA.map((field) => [field, 1] as const));

/** In pixels: what phones ask for. */
const ICON_SIZES = [192, 512];

/** How an event looks as an app of its own; nothing for a host that no event has. */
function manifestFor(host: string | undefined): object | undefined {
  const { communityId } = findScopeByHost({ httpHeaders: { host } });
  const community =
    communityId && getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId, { fields: FIELDS });
  // Covers both a host that leads to no community and an id whose document is not found.
  if (!community) return undefined;
  const { name, description, nativeIconId, faviconImageId } = community;
  // Where no styled community is found, the empty object changes nothing and the colours of the
  // preset remain.
  const { colors } = themeWith(
    presetOf(community.theme),
    findStyledCommunity(communityId)?.getGlobalStyleSetting().theme ?? {},
  );
  // The favicon is used only where nativeIconId is null or undefined.
  const icon = getCollection(COLLECTIONS_NAMES.IMAGES).findOne(nativeIconId ?? faviconImageId ?? null);
  // An icon with an address is listed once for each size, as 192x192 and 512x512. Without one the
  // list is empty, and the manifest is sent all the same.
  return {
    name,
    short_name: name,
    description,
    start_url: "/",
    display: "standalone",
    theme_color: colors.primary,
    background_color: colors.backgroundColor,
    icons: icon?.url
      ? ICON_SIZES.map((size) => ({
          src: cropImage(icon.url, { width: size, height: size, format: "png" }),
          sizes: `${size}x${size}`,
          type: "image/png",
        }))
      : [],
  };
}

/** The phone app's page asks for it from an origin of its own. */
route("GET", "/pwa.json", ({ headers }, response) => {
  // Set before the event is looked for, so that a page of another origin can read the 404 as well.
  response.setHeader("Access-Control-Allow-Origin", "*");
  const manifest = manifestFor(headers.host);
  if (!manifest) return respondText(response, 404, "There is no event at this address");
  const type = "application/manifest+json; charset=utf-8";
  return respond(headers, response, { type, body: JSON.stringify(manifest) });
});
