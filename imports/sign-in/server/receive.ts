/*
 * Receives the browser when a sign-in service sends it back, by GET or POST, and stores the answer
 * for the sign-in that follows. The attempt's token and the community are gathered from the state,
 * the cookie, the parameters or the host. The sealed answer is kept under that token, and the
 * browser is redirected with the token and a secret in the address fragment. Nobody is identified
 * here: that happens when the stored answer is read.
 */
import type { ServerResponse } from "node:http";
import { allowlistFields } from "imports/sign-in/azure-fields";
import { isLoginService } from "imports/sign-in/login-names";
import { parseScopeCookie } from "imports/sign-in/scope-cookie";
import { sealAnswer } from "imports/sign-in/server/read-answer";
import findScopeByHost from "korvessa-api/utils/publications/scope/helpers/connection/strategies/host";
import { keepCredential } from "korvessa-platform/accounts/outside-credentials";
import { publishToOwnUser } from "korvessa-platform/accounts/own-user";
import { getCollection } from "korvessa-platform/collection/registry";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { settings } from "korvessa-platform/settings";
import { redirect, respond } from "korvessa-platform/web/respond";
import { readBody, route, type WebRequest } from "korvessa-platform/web/routes";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SITES } from "korvessa-utilities/constants/sites";
import { SCOPE_COOKIE } from "korvessa-utilities/lib/scope/scope-constants";

const LARGEST_FORM = 64 * 1024;

/** The token of an attempt is a hash of this form. */
const TOKEN = /^[\w-]{43}$/;

/**
 * Missing text, broken JSON or JSON of another shape all give an empty object. It holds no
 * credentialToken, so receive then answers that the sign-in has expired.
 */
function readState(text: string | null): Fields {
  if (!text) return {};
  try {
    const state: unknown = JSON.parse(Buffer.from(text, "base64").toString("utf8"));
    return isFields(state) ? state : {};
  } catch {
    return {};
  }
}

/** What the browser has noted before it left, for services that answer without a state. */
function readCookie({ headers }: WebRequest): Fields {
  // The name must stand at the start or after "; ", so a cookie whose longer name merely ends in
  // the same way does not match.
  const [, text = ""] = new RegExp(`(?:^|; )${SCOPE_COOKIE}=([^;]*)`).exec(headers.cookie ?? "") ?? [];
  try {
    return parseScopeCookie(decodeURIComponent(text));
  } catch {
    return {};
  }
}

/**
 * Compares scheme, host and port, and ignores the path. Text that is no URL counts as different,
 * where new URL alone would throw.
 */
const isSameOrigin = (one: URL, other: string): boolean =>
  URL.canParse(other) && new URL(other).origin === one.origin;

/** The page to which the member returns: one of the event, or the first page of this host. */
function homeOf(redirectUrl: string | undefined, communityId: string, host = ""): string {
  if (!redirectUrl || !URL.canParse(redirectUrl)) return "/";
  const wanted = new URL(redirectUrl);
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  const kinds = [SITES.EVENT_APP.type, SITES.WEBSITE.type];
  // The first entry borrows the scheme of the wanted address, so for this host only the host and
  // port are really compared.
  const own = [
    `${wanted.protocol}//${host}`,
    textOf(settings.public, "appHost") ?? "",
    ...(community ? kinds.map((kind) => community.appHost(settings.public, kind)) : []),
  ];
  // The scheme is tested as well because URLs of schemes such as "javascript:" have the origin
  // "null", and two of those would compare as equal.
  const isOwn = /^https?:$/.test(wanted.protocol) && own.some((address) => isSameOrigin(wanted, address));
  // The old fragment is left out because receive appends its own: "/agenda?day=2#top" goes back as
  // "/agenda?day=2".
  return isOwn ? `${wanted.origin}${wanted.pathname}${wanted.search}` : "/";
}

/**
 * The text goes into the HTML unescaped, so callers pass fixed sentences and no values from the
 * request.
 */
const say = ({ headers }: WebRequest, response: ServerResponse, text: string, status = 200): Promise<void> =>
  respond(headers, response, {
    status,
    type: "text/html; charset=utf-8",
    body: `<!doctype html><html lang="en"><meta name="viewport" content="width=device-width"><title>Sign in</title><p>${text}</p></html>`,
  });

/** Takes a service's answer and gives the browser what it needs to sign in with it. */
async function receive(request: WebRequest, response: ServerResponse, given: URLSearchParams): Promise<void> {
  const { method, path, params, headers } = request;
  const { service } = params;
  if (!isLoginService(service)) return say(request, response, "There is no such way to sign in.", 404);
  // The last page in the phone app's login window: the app reads the credential from its address.
  if (given.size === 0 && method !== "POST") return say(request, response, "You can close this window.");
  // The cookie counts only if there is no state at all. A state that cannot be read does not fall
  // back to it.
  const state = given.has("state") ? readState(given.get("state")) : readCookie(request);
  const credentialToken = textOf(state, "credentialToken") ?? "";
  const communityId =
    given.get("community_id") ||
    textOf(state, "communityId") ||
    findScopeByHost({ httpHeaders: { host: headers.host } }).communityId;
  if (!TOKEN.test(credentialToken) || !communityId)
    return say(
      request,
      response,
      "This sign-in has expired. Please go back to the event and try again.",
      400,
    );
  const isOnPhone = state["isCordova"] === true || given.has("community_id");
  // The phone app comes again in a moment, and says which community it shows.
  if (isOnPhone && method !== "POST" && !given.has("community_id"))
    return say(request, response, "One moment, please …");
  // These two have done their work above. The rest, such as code or error, is sealed for the
  // handler in read-answer.ts. If a name comes twice, the last value stays.
  const { state: _state, community_id: _communityId, ...parameters } = Object.fromEntries(given);
  const credentialSecret = keepCredential(credentialToken, sealAnswer({ service, communityId, parameters }));
  // Browsers do not send the fragment to a server, so the secret stays out of the requests that
  // follow.
  const fragment = encodeURIComponent(JSON.stringify({ credentialToken, credentialSecret }));
  // On the phone the same path is loaded again without parameters, which leads to the page that
  // says the window can be closed.
  const home = isOnPhone ? path : homeOf(textOf(state, "redirectUrl"), communityId, headers.host);
  // Status 303 makes the browser follow with a GET even after a POST, so the form is not sent
  // again.
  return redirect(response, `${home}#${fragment}`, 303);
}

const PATH = "/_oauth/:service";

route("GET", PATH, (request, response) => receive(request, response, request.query));
// Some services send their answer as a form. Only the body is read here, not the query, and
// LARGEST_FORM is passed as its limit.
route("POST", PATH, async (request, response) =>
  receive(request, response, new URLSearchParams((await readBody(request, LARGEST_FORM)).toString("utf8"))),
);

// Runs once when the module loads. A field added to allowlistFields is therefore published to its
// own user as well.
publishToOwnUser(allowlistFields.map((name) => `services.azureAd.${name}`));
