/*
 * Describes, for each outside system, how to send an administrator there and what to do with the
 * code that comes back. An entry's authorize builds the address, to which the caller adds the
 * state; its connect later trades the code for tokens and keeps them with the community. Both get
 * the same options, since these are stored with the attempt in between. OAuth wants the redirect
 * address of the token request to equal the one in the sign-in address, so the two halves of an
 * entry must change together.
 */
import type Community from "korvessa-collections/models/communities/community";
import { getIntegrationBySlug } from "korvessa-importer/constants/feed-data-source";
import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { fetchJson } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { connectionOf } from "korvessa-importer/server/adapters/common/data-fetcher";
import {
  grantedToken,
  inSeconds,
  keepWithCommunity,
} from "korvessa-importer/server/adapters/common/kept-token";
import { hubspotAddress } from "korvessa-importer/server/adapters/hubspot/authenticated-request";
import {
  HUBSPOT_REDIRECT_URL,
  HUBSPOT_TOKEN_ENDPOINT,
} from "korvessa-importer/server/adapters/hubspot/constants";
import { getHubspotInfo } from "korvessa-importer/server/adapters/hubspot/get-hubspot-info";
import {
  MICROSOFT_CLIENT_ID,
  MICROSOFT_CLIENT_SECRET,
  MICROSOFT_REDIRECT_URL,
  MICROSOFT_TOKEN_ENDPOINT,
} from "korvessa-importer/server/adapters/microsoft/get-microsoft-constants";
import {
  consumer,
  SALESFORCE_REDIRECT_URL,
  SALESFORCE_TOKEN_ENDPOINT,
} from "korvessa-importer/server/adapters/salesforce/constants";
import { updateSalesforceEvents } from "korvessa-importer/server/adapters/salesforce/salesforce-events";
import {
  getSalesforceRefreshToken,
  loginHost,
} from "korvessa-importer/server/adapters/salesforce/salesforce-token";
import { updateIntegrationCredentials } from "korvessa-importer/server/adapters/splashthat/api-wrappers/helpers";
import { tokenRequest } from "korvessa-importer/server/adapters/splashthat/api-wrappers/token-request";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { setting, settings } from "korvessa-platform/settings";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { secretSetting } from "korvessa-utilities/common/secrets";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";
import { jwtHelper } from "korvessa-vendor/jsonwebtoken";
import { toString } from "korvessa-vendor/lodash";

type Options = Readonly<Fields>;

/** An outside system at which an administrator signs in, so that the community may use it in their name. */
export type ConnectService = Readonly<{
  /** Where the admin site gets the answer. */
  path: string;
  /** Which options the way there needs, with what they say. */
  needs?: Readonly<Record<string, string>>;
  /** The address there, but for the state. */
  authorize: (community: Community, options: Options) => URL;
  /** Makes the connection of the code that has come back, and keeps it. */
  connect: (community: Community, code: string, options: Options) => Promise<unknown>;
}>;

/**
 * Leaves out parameters that are undefined or empty, so a missing client id gives an address
 * without "client_id" and not one with the text "undefined". A parameter already in the url is
 * replaced if it has the same name.
 */
const address = (url: string, query: Readonly<Record<string, string | undefined>>): URL => {
  const full = new URL(url);
  for (const [name, value] of Object.entries(query)) if (value) full.searchParams.set(name, value);
  return full;
};

/**
 * Gets the record as it is stored now, for a step that needs what was written after the community
 * was first read.
 */
const reread = ({ _id }: Community): Community => {
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(_id);
  if (!community) throw new Error(`The community "${_id}" is gone`);
  return community;
};

/**
 * Sign-in and token request both take their host from here, so a code is redeemed where it was
 * issued.
 */
const microsoftLogin = (): string => addressOf("microsoftLogin", "https://login.microsoftonline.com");

/**
 * Serves as the route's path and as the end of the redirect address; if they differed, the answer
 * would arrive where no route of this service listens.
 */
const SPLASH_TOKEN_ENDPOINT = "splash-token";
const splashRedirect = (): string =>
  `https://${toString(setting("adminHost", settings.public)).replace(/^https?:\/\//, "")}/${SPLASH_TOKEN_ENDPOINT}`;
const splashApplication = (): string | undefined => {
  const id = setting("apiKeys.splashthat.applicationId", settings.public);
  return typeof id === "string" ? id : undefined;
};

/**
 * The keys are the service names that beginConnection accepts and attempts are ended under;
 * renaming one changes what callers have to ask for.
 */
export const CONNECT_SERVICES: Readonly<Record<string, ConnectService>> = {
  salesforce: {
    path: SALESFORCE_TOKEN_ENDPOINT,
    needs: { connector: 'which customer\'s data it is, as in "salesforce-torvik"' },
    // An unknown connector is refused here, before the administrator leaves, and not after signing
    // in. Only the boolean true chooses the test host: the text "true" does not.
    authorize(_community, { isTest, connector }) {
      if (!getIntegrationBySlug(toString(connector)))
        throw new Error(`There is no connector "${toString(connector)}"`);
      return address(`${loginHost(isTest === true)}/services/oauth2/authorize`, {
        response_type: "code",
        client_id: consumer().client_id,
        redirect_uri: SALESFORCE_REDIRECT_URL,
      });
    },
    // Reads isTest as strictly as authorize does, so both halves agree on which host is meant.
    async connect({ _id }, code, options) {
      await getSalesforceRefreshToken(
        code,
        { _id },
        textOf(options, "connector"),
        options["isTest"] === true,
      );
      // Runs once the token has been obtained, and is awaited so that its failure reaches the
      // administrator's page as well.
      await updateSalesforceEvents({ _id });
    },
  },
  microsoft: {
    path: MICROSOFT_TOKEN_ENDPOINT,
    needs: { resource: "the address of the organisation's data" },
    // The response mode "query" matters: finishConnection reads the code from the query of the
    // address, and would not see one sent as a form.
    authorize: (_community, options) =>
      address(`${microsoftLogin()}/common/oauth2/authorize`, {
        response_type: "code",
        response_mode: "query",
        client_id: MICROSOFT_CLIENT_ID,
        redirect_uri: MICROSOFT_REDIRECT_URL,
        resource: textOf(options, "resource"),
      }),
    async connect(community, code, options) {
      // The same resource goes into the sign-in address, the token request and the kept
      // connection.
      const resource = textOf(options, "resource");
      const answer = await fetchJson(
        {
          url: `${microsoftLogin()}/common/oauth2/token`,
          form: {
            grant_type: "authorization_code",
            client_id: MICROSOFT_CLIENT_ID,
            client_secret: MICROSOFT_CLIENT_SECRET,
            code,
            redirect_uri: MICROSOFT_REDIRECT_URL,
            resource,
          },
        },
        "POST",
      );
      // A lifetime may come as a number or as text: "3599" gives 3599. A missing or unreadable one
      // counts as 0 and not as NaN, from which no valid date could be made.
      const seconds = Number(memberOf(answer, "expires_in")) || 0;
      // It comes from the service itself, over a connection that proves who it is.
      const identity = jwtHelper.decode(textOf(answer, "id_token") ?? "");
      // The lifetime is kept twice, as text in seconds and as a date. The tenant and user ids come
      // from the identity token, everything else from the answer or the request.
      keepWithCommunity(community, INTEGRATION_FIELDS.MICROSOFT, {
        accessToken: grantedToken(answer),
        refreshToken: grantedToken(answer, "refresh_token"),
        tokenType: textOf(answer, "token_type"),
        expiresIn: String(seconds),
        expiresOn: new Date(inSeconds(seconds)),
        createdAt: new Date().toISOString(),
        resource,
        tenantId: textOf(identity, "tid"),
        oid: textOf(identity, "oid"),
      });
    },
  },
  hubspot: {
    path: HUBSPOT_TOKEN_ENDPOINT,
    // The client id belongs to the community's own HubSpot connection, unlike Microsoft's, which
    // is one constant for all communities. It has to be kept there before anybody can sign in.
    authorize: (community, options) =>
      address(`${addressOf("hubspotLogin", "https://app.hubspot.com")}/oauth/authorize`, {
        client_id: connectionOf(community, INTEGRATION_FIELDS.HUBSPOT).clientId,
        redirect_uri: HUBSPOT_REDIRECT_URL,
        scope: textOf(options, "scope") ?? "oauth crm.objects.contacts.read",
      }),
    async connect(community, code) {
      const { clientId, clientSecret } = connectionOf(community, INTEGRATION_FIELDS.HUBSPOT);
      // Taken before the request, so that a lifetime counted from it ends no later than the
      // token's own. It is in whole seconds as text, where the Microsoft entry keeps an ISO date.
      const createdAt = String(Math.floor(Date.now() / 1000));
      const answer = await fetchJson(
        {
          url: `${hubspotAddress()}/oauth/v1/token`,
          form: {
            grant_type: "authorization_code",
            client_id: clientId,
            client_secret: clientSecret,
            redirect_uri: HUBSPOT_REDIRECT_URL,
            code,
          },
        },
        "POST",
      );
      // Has to come before getHubspotInfo, which is given the connection read afresh and so needs
      // the new tokens to be in it.
      keepWithCommunity(community, INTEGRATION_FIELDS.HUBSPOT, {
        accessToken: grantedToken(answer),
        refreshToken: grantedToken(answer, "refresh_token"),
        expiresIn: String(Number(memberOf(answer, "expires_in")) || 0),
        createdAt,
      });
      // The community passed in was read before the tokens were kept, hence the reread.
      const info = await getHubspotInfo(
        community._id,
        connectionOf(reread(community), INTEGRATION_FIELDS.HUBSPOT),
      );
      // The portal is known only after asking with the new token, so it is kept in a second step.
      // If the answer names none, an empty text is kept.
      keepWithCommunity(community, INTEGRATION_FIELDS.HUBSPOT, {
        portalId: toString(memberOf(info, "portalId")),
      });
    },
  },
  splash: {
    path: SPLASH_TOKEN_ENDPOINT,
    // Needs neither the community nor options: the application is one for all communities, named
    // in the public settings.
    authorize: () =>
      address(addressOf("splashthatLogin"), {
        response_type: "code",
        client_id: splashApplication(),
        redirect_uri: splashRedirect(),
      }),
    // Takes the client id and the redirect address from the same functions as authorize, which
    // keeps the two requests in agreement.
    async connect({ _id }, code) {
      const credentials = await tokenRequest({
        grant_type: "authorization_code",
        client_id: splashApplication(),
        client_secret: secretSetting("apiKeys.splashthat.applicationSecret"),
        redirect_uri: splashRedirect(),
        code,
      });
      updateIntegrationCredentials(_id, credentials);
    },
  },
};
