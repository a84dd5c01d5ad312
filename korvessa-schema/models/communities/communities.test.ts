/*
 * Checks the community schema and what hangs on it: the storing and hiding of secrets, the
 * refusals and defaults of integration settings, the groups of copied fields, and the sign-in
 * strategies. Only the first test needs a store; the others call schemas and functions directly.
 * Secrets are followed from insert through a modifier to what each reader would be sent.
 */
import { testStore } from "korvessa-platform/store/testing";
import communitySchema, {
  COMMUNITY_API_FIELDS,
  COMMUNITY_BASICS_FIELDS,
  COMMUNITY_CHECK_IN_FIELDS,
  COMMUNITY_COMMUNICATION_FIELDS,
  COMMUNITY_META_FIELDS,
  COMMUNITY_SECURITY_FIELDS,
} from "korvessa-schema/models/communities/community";
import eventSchema from "korvessa-schema/models/communities/event";
import { integrationSchemas } from "korvessa-schema/models/communities/integrations";
import { orbelintSyncMap } from "korvessa-schema/models/communities/integrations/salesforce";
import { oAuthConfigAdapter, SSO_STRATEGIES } from "korvessa-schema/models/communities/oauth/services";
import { communities } from "korvessa-schema/models/samples/communities";
import { type Reader, readableFields } from "korvessa-platform/schema/readers";
import type { Schema } from "korvessa-platform/schema/schema";
import { SchemaCollection } from "korvessa-schema/schema-collection";
import { refusalOf } from "korvessa-platform/schema/testing";
import { decryptAll } from "korvessa-utilities/common/secrets";
import { expect, test } from "vitest";

const ID = "aaaaaaaaaaaaaaaaa";

/**
 * Plain values that can be searched for in the stored text. `clientId` is the exception: it is
 * meant to be read by everybody.
 */
const SECRETS = {
  tokenEncryptionKey: "link-key",
  apiKeys: [{ token: "api-key", can: ["read"] }],
  oAuthProvider: { clientId: "public id", clientSecret: "client-secret" },
  salesforceIntegration: { refreshToken: "refresh-token", instanceUrl: "https://a.example" },
};
/**
 * `-token` covers both the refresh and the access token. The address of `instanceUrl` belongs here
 * because the whole integration is closed to readers, not only its secrets.
 */
const HIDDEN = /link-key|api-key|client-secret|-token|sealed|tulip|a\.example/;

test("a community's secrets are stored encrypted, read where they are used and sent to nobody", () => {
  testStore();
  const stored = new SchemaCollection("communities");
  stored.attachSchema(communitySchema);
  const { document } = communities["communities"] ?? {};
  const id = stored.insert({ ...document, ...SECRETS });
  // Written by a dotted path in a modifier, so that encryption is tried there too and not only on
  // insert.
  stored.update(id, { $set: { "salesforceIntegration.accessToken": "access-token" } });

  const community = stored.findOne(id);
  expect(JSON.stringify(community)).not.toMatch(/link-key|api-key|client-secret|-token/);
  expect(decryptAll(community)).toMatchObject({
    ...SECRETS,
    salesforceIntegration: { ...SECRETS.salesforceIntegration, accessToken: "access-token" },
  });

  // Settings are copied from one event to the next as they are stored.
  const { oAuthProvider } = communitySchema.clean(SECRETS, { write: "insert" });
  // The provider is already encrypted when it is cleaned again. A single decryption must still
  // give the plain secret, so clean may not encrypt it a second time.
  const copied = communitySchema.clean({ $set: { oAuthProvider } }, { write: "update", isModifier: true });
  expect(decryptAll(copied)).toEqual({ $set: { oAuthProvider: SECRETS.oAuthProvider } });

  const READERS: readonly Reader[] = ["administrators", "everyone"];
  for (const reader of READERS) {
    const fields = readableFields(communitySchema, reader);
    // Without the fallback, a reader with no projection could be handed the whole document. With
    // it only `_id` comes back, and the next expectation fails.
    const read = JSON.stringify(stored.findOne(id, { fields: fields ?? { _id: 1 } }));
    // Proves that something was read at all; an empty result would pass the check for hidden
    // values.
    expect(read).toContain("public id");
    expect(read).not.toMatch(HIDDEN);
  }
});

test.each<[Schema<object>, object, string]>([
  [communitySchema, { accountId: ID }, ""],
  [communitySchema, { slug: "a.b", theme: "PINK" }, "slug: regEx, theme: notAllowed, accountId: required"],
  [
    communitySchema,
    { accountId: ID, startsAt: new Date(2), endsAt: new Date(1) },
    "endsAt: startAtAfterEndsAt",
  ],
  [eventSchema, { timeZone: "Europe/Atlantis" }, "timeZone: notAllowed"],
  [integrationSchemas.hubspotIntegration, {}, "propertyTypes: required"],
  [integrationSchemas.hubspotIntegration, { propertyTypes: { a: { b: 1 } } }, ""],
  [
    integrationSchemas.mapYourShowIntegration,
    { username: "a", password: "b", showCode: "c" },
    "tokenExpirationDate: required",
  ],
  [
    integrationSchemas.netforumIntegration,
    {},
    "individualPrimaryKey: required, organizationPrimaryKey: required",
  ],
  [integrationSchemas.netforumProIntegration, {}, ""],
  [
    integrationSchemas.eventbriteIntegration,
    { eventsList: [{ eventId: "a" }], organizationsList: [{ organizationId: "b" }] },
    "organizationsList.0.organizationName: required",
  ],
])("%# what a community or the settings of an integration lack is refused", (described, given, refusal) => {
  // An empty refusal means accepted. Problems inside arrays carry their position, as in
  // `organizationsList.0.organizationName`, and an end before its start, here 1 ms against 2 ms,
  // is reported at `endsAt`.
  expect(refusalOf(described, given)).toBe(refusal);
});

test("settings get the defaults of their outside system", () => {
  const { associationAnywhereIntegration, salesforceIntegration } = integrationSchemas;
  // Cleaning an empty object leaves nothing but the defaults, so an added or changed default shows
  // up here.
  expect(associationAnywhereIntegration.clean({})).toEqual({ customerIdsChunkSize: 50 });
  expect(salesforceIntegration.clean({})).toEqual({ plainEventId: false });
  expect(orbelintSyncMap.clean({})).toEqual({
    firstName: "firstName",
    lastName: "lastName",
    email: "email",
    title: "jobTitle",
    companyName: "companyName",
    description: "description",
    phoneNumber: "phone",
  });
});

test("the groups of settings name fields that communities have", () => {
  const groups = [
    COMMUNITY_API_FIELDS,
    COMMUNITY_BASICS_FIELDS,
    COMMUNITY_CHECK_IN_FIELDS,
    COMMUNITY_COMMUNICATION_FIELDS,
    COMMUNITY_META_FIELDS,
    COMMUNITY_SECURITY_FIELDS,
  ];
  for (const group of groups) {
    // An empty group would pass the next check, since `arrayContaining([])` matches any array.
    expect(group.length).toBeGreaterThan(1);
    expect(Object.keys(communitySchema.definition)).toEqual(expect.arrayContaining([...group]));
  }
});

/**
 * Holds more than a sign-in page may get. The configs below are compared exactly, so a
 * `clientSecret` that slipped into one would fail the test.
 */
const provider = {
  clientId: "id",
  clientSecret: "never in a browser",
  authorizationUrl: "https://id.example/in",
  redirectUrl: "https://app.example/back",
};

// Each service has its own names: for YOUR_MEMBERSHIP `authorizationUrl` becomes `ymLoginUrl`.
// IMIS takes the community's `signInUrl`, QUORVEL gets the community's `_id` as `communityId`, and
// the scopes of OIDC are filled in, as the provider has none.
test.each([
  ["CUSTOM", undefined, {}],
  ["IMIS", "loginWithImis", { signInUrl: "https://own.example" }],
  [
    "YOUR_MEMBERSHIP",
    "loginWithYourMembership",
    { clientId: "id", ymLoginUrl: "https://id.example/in", ymRedirectUrl: "https://app.example/back" },
  ],
  [
    "OIDC",
    "loginWithOidc",
    { clientId: "id", authorizationUrl: "https://id.example/in", scopes: "openid email profile" },
  ],
  ["VOSTREL", "loginWithVostrel", { clientId: "id", vostrelSsoUrl: "https://id.example/in" }],
  [
    "QUORVEL",
    "loginWithQuorvel",
    { clientId: "id", authorizationUrl: "https://id.example/in", communityId: ID },
  ],
])("members sign in by %s with what its service reads", (ssoStrategy, loginWith, config) => {
  // A strategy without a login method, here CUSTOM, is custom and not OAuth. Spreading undefined
  // adds no `loginWith` key.
  expect(SSO_STRATEGIES[ssoStrategy]).toEqual({
    isCustom: !loginWith,
    isOAuth: Boolean(loginWith),
    ...(loginWith && { loginWith }),
  });
  const community = { _id: ID, ssoStrategy, signInUrl: "https://own.example", oAuthProvider: provider };
  expect(oAuthConfigAdapter(community)).toEqual(config);
});

test("a text that is no strategy's key finds none", () => {
  // Ordinary objects inherit `constructor`, so a plain lookup would find a function. `ssoStrategy`
  // may hold any text, so the table must answer only to its own keys.
  expect(SSO_STRATEGIES["constructor"]).toBeUndefined();
  expect(oAuthConfigAdapter({ ssoStrategy: "constructor", oAuthProvider: provider })).toEqual({});
});
