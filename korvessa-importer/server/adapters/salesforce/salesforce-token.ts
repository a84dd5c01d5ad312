/*
 * Keeps the OAuth connection of a community to Salesforce, whose state lives in the
 * `salesforceIntegration` field. `getSalesforceRefreshToken` must come first, since it trades the
 * sign-in code for the refresh token that each renewal needs. From then on `openInstance` renews
 * the access token and gives the address and headers for requests. `keep` writes the state, and
 * `connectionIn` reads it with its secrets decrypted.
 */
import type Community from "korvessa-collections/models/communities/community";
import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { fetchJson } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { consumer, SALESFORCE_REDIRECT_URL } from "korvessa-importer/server/adapters/salesforce/constants";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { textOf } from "korvessa-utilities/common/operation";
import { decryptAll } from "korvessa-utilities/common/secrets";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { mapKeys } from "korvessa-vendor/lodash";

export type SalesforceCommunity = Pick<Community, "_id" | "salesforceIntegration">;

const FIELD = "salesforceIntegration";

const TOKEN_PATH = "/services/oauth2/token";

/** The service tells its refusals in the body. */
const REFUSALS = true;

export const loginHost = (isTestCredentials: boolean): string =>
  isTestCredentials
    ? addressOf("salesforceTestLogin", "https://test.salesforce.com")
    : addressOf("salesforceLogin", "https://login.salesforce.com");

/**
 * A refusal comes back as an answer, so callers must pass it through `refusalIn` before they look
 * for a token.
 */
const askForToken = (isTestCredentials: boolean, form: Readonly<Record<string, string>>): Promise<unknown> =>
  fetchJson(
    {
      url: loginHost(isTestCredentials) + TOKEN_PATH,
      form: { ...consumer(), ...form },
      readsErrors: REFUSALS,
    },
    "POST",
  );

/**
 * The collection is looked up at each call, so it need not be registered yet when this module
 * loads.
 */
const communities = () => getCollection(COLLECTIONS_NAMES.COMMUNITIES);

/** The connection's own fields alone are written, and nothing follows from it. */
function keep(communityId: string, values: Readonly<Fields>): Community | undefined {
  // Dotted names such as "salesforceIntegration.accessToken" set single fields. Setting the whole
  // object instead would lose the refresh token whenever only the access token is renewed.
  const $set = mapKeys(values, (_value, name) => `${FIELD}.${name}`);
  communities().update(communityId, { $set }, { noHooks: true });
  // Read again after the write, so callers go on with the stored values and not with their older
  // copy.
  return communities().findOne(communityId);
}

/** The reason of a refusal, as the service words it. */
const refusalIn = (answer: unknown): string | undefined =>
  textOf(answer, "error") && `${textOf(answer, "error")}: ${textOf(answer, "error_description")}`;

/** Connects a community with the code that its administrator has brought from the sign-in there. */
export async function getSalesforceRefreshToken(
  code: string,
  selector: Selector,
  connectorName?: string,
  isTestCredentials = false,
): Promise<Community | undefined> {
  const community = communities().findOne(selector);
  if (!community) return undefined;
  const answer = await askForToken(isTestCredentials, {
    grant_type: "authorization_code",
    code,
    redirect_uri: SALESFORCE_REDIRECT_URL,
  });
  const refusal = refusalIn(answer);
  if (refusal) throw refusal;
  const [refreshToken, accessToken, instanceUrl] = ["refresh_token", "access_token", "instance_url"].map(
    (name) => textOf(answer, name),
  );
  // Nothing is stored unless all three are there: the access token and the address are needed for
  // requests, and the refresh token for later renewals.
  if (!refreshToken || !accessToken || !instanceUrl) throw new Error("Invalid or nonexistent response.");
  // The kind of credentials is stored because renewal must go to the same login host. Without a
  // connector name the spread adds nothing, and a name stored earlier stays.
  return keep(community._id, {
    refreshToken,
    accessToken,
    instanceUrl,
    isTestCredentials,
    ...(connectorName && { connectorName }),
  });
}

const NOT_CONNECTED = "Invalid Salesforce connection settings in the community.";
const SIGN_IN = '"connect EVENT salesforce --option connector=…" says where to sign in.';

/** The connection with readable secrets. */
export function connectionIn({ salesforceIntegration }: SalesforceCommunity) {
  const { connectorName, refreshToken, ...others } = decryptAll(salesforceIntegration ?? {});
  // A community without any connection was read as an empty one above, so it fails here just like
  // an incomplete one. Past this line both values are present, which callers rely on.
  if (!connectorName || !refreshToken) throw new ImporterError(NOT_CONNECTED, `${NOT_CONNECTED} ${SIGN_IN}`);
  return { connectorName, refreshToken, ...others };
}

/** Renews the connection's token. A connection that has expired there ends here too. */
export async function getSalesforceAccessToken(community: SalesforceCommunity): Promise<Community> {
  // A connection that does not say which credentials it has is renewed at the production host.
  const { refreshToken, isTestCredentials = false } = connectionIn(community);
  const answer = await askForToken(isTestCredentials, {
    grant_type: "refresh_token",
    refresh_token: refreshToken,
  });
  const refusal = refusalIn(answer);
  if (refusal) {
    // Only an expired connection is removed, and the whole field goes, with the connector's name
    // and the list of events, so an administrator must connect again. After other refusals it
    // stays, and a later attempt can still succeed. The refusal is thrown in both cases.
    if (textOf(answer, "error_description")?.includes("expired"))
      communities().update(community._id, { $unset: { [FIELD]: "" } }, { noHooks: true });
    throw refusal;
  }
  const accessToken = textOf(answer, "access_token");
  if (!accessToken) throw new Error("Salesforce access token not found.");
  const instanceUrl = textOf(answer, "instance_url");
  // The refresh token is not written here, so the stored one remains in use. If the answer brings
  // no instance address, the stored one stays as well.
  const renewed = keep(community._id, { accessToken, ...(instanceUrl && { instanceUrl }) });
  // The community may have been removed while the service was answering.
  if (!renewed) throw new Error(`The community "${community._id}" is gone`);
  return renewed;
}

/** Where the community's data are, and what opens them, anew for each piece of work. */
export async function openInstance(
  community: SalesforceCommunity,
): Promise<Readonly<{ instanceUrl: string; headers: Readonly<Record<string, string>> }>> {
  // The connection is read from the renewed community, because the one passed in still holds the
  // earlier access token.
  const { accessToken, instanceUrl = "" } = connectionIn(await getSalesforceAccessToken(community));
  if (!accessToken) throw new Error("Salesforce access token not found.");
  return {
    instanceUrl,
    headers: { "Content-Type": "application/json; charset=utf-8", Authorization: `Bearer ${accessToken}` },
  };
}
