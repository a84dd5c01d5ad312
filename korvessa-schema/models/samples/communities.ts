/*
 * Gives the typical document of a community, here a conference with sign-up, single sign-on and
 * its own font, together with a typical change. It is filed under the collection's name, so that
 * it can be merged with the other samples.
 */
import communitySchema from "korvessa-schema/models/communities/community";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, OTHER_ID, sample, type Samples, STAMPS } from "./sample";

/**
 * The change uses three operators at once, and the fields that it sets, increments or unsets are
 * absent from the document. `imisIntegration.expiresAt` is a dotted path and takes its time as
 * text, unlike `startsAt` and `endsAt`, which are dates.
 */
export const communities: Samples = {
  [COLLECTIONS_NAMES.COMMUNITIES]: sample(
    communitySchema,
    {
      accountId: ID,
      type: "EVENT",
      name: "Spring Conference",
      slug: "spring-conference",
      domain: "spring-conference.example.com",
      startsAt: new Date("2030-05-01T00:00Z"),
      endsAt: new Date("2030-05-03T00:00Z"),
      timeZone: "Europe/Berlin",
      timeFormat: "HH:mm",
      theme: "BLUE_ROCK",
      features: ["MEETINGS", "ORGANIZATIONS"],
      permissionsMode: "PUBLIC",
      isSignUpEnabled: true,
      signUpAccessCode: "tulip",
      isSsoEnabled: true,
      ssoStrategy: "OIDC",
      oAuthProvider: { clientId: "spring", authorizationUrl: "https://id.example.com/authorize" },
      customFonts: [{ name: "Own Sans", filename: "own.woff2", url: "https://files.example/own.woff2" }],
      gameSettings: { activityRules: {} },
      logoImageId: OTHER_ID,
      ...STAMPS,
    },
    {
      $set: { "imisIntegration.expiresAt": "2030-05-01T08:00:00Z", isAgendaCheckInEnabled: true },
      $inc: { autoplayUsage: 30 },
      $unset: { hasMeetingWithCeuCredit: "" },
    },
  ),
};
