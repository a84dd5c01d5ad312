/*
 * Checks what a community gets when it is inserted with a base community and a list of kinds to
 * copy. Before the tests run their steps, a base event exists under an account; a test then fills
 * that base, inserts the new event through one shared helper and reads the results straight
 * afterwards, so the copying has to be done when the insertion returns. The assertions look at
 * both sides: the new event must hold documents under its own community id, and where a test looks
 * at the originals again they must be as they were.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import type { DataCreatorTypes } from "korvessa-collections/collections/communities/data-creators/data-creator-types";
import "korvessa-communication/server/setup/communication";
import { decrypt } from "korvessa-utilities/common/secrets";
import { beforeEach, expect, test, vi } from "vitest";

const communities = getCollection("communities");
const attributes = getCollection("profiles-attributes");
const labels = getCollection("labels");
let accountId: string;
let baseId: string;

// The store has to be there before the two insertions, whose ids the tests then share through the
// outer variables. Errors on the console are not silenced, so they still show up in a run.
beforeEach(() => {
  testStore();
  for (const method of ["log", "warn"] as const) vi.spyOn(console, method).mockReturnValue(undefined);
  accountId = getCollection("accounts").insert({ companyName: "Acme" });
  baseId = communities.insert({ accountId, name: "Last year" });
});

/**
 * The base is read when this is called, so a test has to finish its changes to the base first. The
 * kinds are passed on in the order given.
 */
const copy = (...types: readonly (keyof typeof DataCreatorTypes)[]): string =>
  communities.insert({ accountId, name: "This year", baseCommunityId: baseId, featuresToCopy: types });

function addQuestion(collectionName: string, fields: object = {}) {
  const owner = { communityId: baseId, collectionName };
  const labelSetId = getCollection("labels-labelSets").insert({ ...owner, name: "Diets" });
  const ids = ["Vegan", "Halal", "Any"].map((name) => labels.insert({ ...owner, labelSetId, name }));
  const [a, , c] = ids;
  const question = { ...owner, type: "Labels", name: "diet", label: "Diet", labelSetId, isEditable: false };
  // The middle id is that of a community, so no label answers to it. A copy has to drop it and
  // keep the order of the other two: Any, then Vegan, which is not the order in which the labels
  // were made.
  const _id = attributes.insert({ ...question, suggestedLabelsIds: [c, baseId, a], ...fields });
  return { _id, labelSetId, ids };
}

test("fields come with their own choices, and stay when the original changes or goes", () => {
  const original = addQuestion("people-profiles");
  // A community's id stands where a label set's should be, which makes a field whose set and
  // suggestion cannot be found.
  const gone = attributes.insert({
    communityId: baseId,
    collectionName: "people-profiles",
    type: "Labels",
    name: "gone",
    labelSetId: baseId,
    suggestedLabelsIds: [baseId],
  });
  const communityId = copy("PEOPLE_CONFIG");
  const field = attributes.findOne({ communityId, name: "diet" });
  expect(field).toMatchObject({ label: "Diet", isEditable: false });
  expect(field?.labelSetId).not.toBe(original.labelSetId);
  // A label that is not found gives undefined here instead of being left out, so a lost label
  // makes the comparison fail.
  const namesOf = (ids: readonly string[] = []) => ids.map((id) => labels.findOne(id)?.name);
  expect(namesOf(field?.suggestedLabelsIds)).toEqual(["Any", "Vegan"]);
  const choices = labels.find({ labelSetId: field?.labelSetId, communityId }, { sort: { position: 1 } });
  // Sorted by position, the copied labels must follow the order in which the originals were
  // inserted.
  expect(choices.map(({ name }) => name)).toEqual(["Vegan", "Halal", "Any"]);
  // The original keeps its dangling reference, while its copy below has neither a set nor
  // suggestions.
  expect(attributes.findOne(gone)?.labelSetId).toBe(baseId);
  const withoutSet = attributes.findOne({ communityId, name: "gone" });
  expect([withoutSet?.labelSetId, withoutSet?.suggestedLabelsIds]).toEqual([undefined, undefined]);

  // Here the copy's set is removed, and the labels of the original must still be found. Shared
  // labels would be at risk from this.
  getCollection("labels-labelSets").remove(field?.labelSetId ?? "");
  expect(namesOf(original.ids)).toEqual(["Vegan", "Halal", "Any"]);
});

test("polls come with their questions, those of sessions do not, and nobody's answers", () => {
  const surveys = getCollection("surveys");
  // Both surveys start with 7 answers, so the 0 expected below cannot come from a base that had
  // none. The second one belongs to a meeting, which keeps it from being copied.
  const [poll, ofSession] = [{ name: "Food" }, { name: "Rate", entityCollectionName: "meetings" }].map(
    (fields) => surveys.insert({ communityId: baseId, answersCount: 7, ...fields }),
  );
  surveys.insert({ communityId: baseId, name: "Booth", entityCollectionName: "organizations-profiles" });
  const question = addQuestion("surveys-answers", { surveyId: poll });
  const earlier = addQuestion("surveys-answers", { surveyId: poll, name: "allergies" });
  // The question made second is listed first. The copy must follow this list, not the order of
  // insertion: allergies, then diet.
  surveys.update(poll ?? "", { $set: { attributesIds: [earlier._id, question._id] } });
  const communityId = copy("SURVEYS");
  const copies = surveys.find({ communityId }).fetch();
  // Matching against a list of one also checks the length, so a copy of the session's or the
  // booth's survey would fail here.
  expect(copies).toMatchObject([{ name: "Food", answersCount: 0 }]);
  const [first, asked, ...others] = copies[0]?.getAttributes() ?? [];
  expect([first?.name, others]).toEqual(["allergies", []]);
  expect(asked).toMatchObject({ communityId, surveyId: copies[0]?._id, name: "diet" });
  // One entry for each of the three labels: a label still owned by the base would show the wrong
  // id, and a missing one would shorten the list.
  expect(asked?.getLabelSetLabels().map((label) => label.communityId)).toEqual(Array(3).fill(communityId));
  expect(surveys.findOne(ofSession)?.communityId).toBe(baseId);
});

// The two runs take the two ways to a welcome template. With the templates copied, its id comes
// from the map of copies; without them, the standard set-up makes the new event's templates and
// the one of the same name is looked up.
test.each([[["COMMUNICATION_TEMPLATES"]], [[]]] as const)(
  "who signs up is welcomed by the new event's own template (with %j)",
  (further) => {
    const campaigns = getCollection("communication-campaigns");
    const [template] = campaigns.find({ communityId: baseId, status: "template" }).fetch();
    const shortFormContent = { ...template?.shortFormContent, subject: "Hello again" };
    // The audience and the user data belong to the earlier event's people, so they are put on the
    // template to show that a copy loses them.
    const own = { longFormContent: template?.longFormContent, audienceList: [accountId], userData: { a: 1 } };
    campaigns.update(template?._id ?? "", { $set: { ...own, shortFormContent } });
    const $set = {
      signUpCampaignTemplateId: template?._id,
      isSignUpEnabled: true,
      signUpAccessCode: "open",
      isEmailChangeAllowed: false,
      "peopleProfileDefaults.isVisible": false,
    };
    communities.update(baseId, { $set });
    const communityId = copy("PEOPLE_PROFILE_SETTINGS", ...further);
    const { signUpCampaignTemplateId = "", ...settings } = communities.findOne(communityId) ?? {};
    expect(settings).toMatchObject({
      isSignUpEnabled: true,
      signUpAccessCode: "open",
      isEmailChangeAllowed: false,
      peopleProfileDefaults: { isVisible: false },
    });
    // The table gives the stored document, so the missing properties are checked on what was
    // really saved.
    const welcome = campaigns.table.find({ selector: { _id: signUpCampaignTemplateId } })[0];
    expect(welcome).toMatchObject({ communityId, name: template?.name });
    expect(welcome).not.toHaveProperty("audienceList");
    expect(welcome).not.toHaveProperty("userData");
    const names = campaigns.find({ communityId }).map(({ name }) => name);
    // If the settings were taken over before the templates, the standard set-up would run and the
    // copies would then repeat its names. Comparing the number of distinct names with the number
    // of campaigns catches that.
    expect(new Set(names).size).toBe(names.length);
  },
);

test("a message that the earlier event has removed stays away from its copy", () => {
  const campaigns = getCollection("communication-campaigns");
  // Sets make the comparison independent of the order in which templates are found.
  const namesIn = (communityId: string) =>
    new Set(campaigns.find({ communityId, status: "template" }).map(({ name }) => name));
  const [removed] = namesIn(baseId);
  campaigns.remove({ communityId: baseId, name: removed });
  // The expected names no longer include the removed one, so a set-up that filled the gap in the
  // new event would fail here.
  expect(namesIn(copy("COMMUNICATION_TEMPLATES"))).toEqual(namesIn(baseId));
});

test("settings, styles, logos and administrators are taken over; members are not", () => {
  const image = { filename: "a.png", mimetype: "image/png", url: "https://example.org/a.png", size: 1 };
  const printLogoImageId = getCollection("images").insert({
    ...image,
    communityId: baseId,
    userId: accountId,
  });
  const theme = { colors: { primary: "#0b5a6b" } };
  const globalStyleSettingId = getCollection("styleSettings").insert({
    communityId: baseId,
    type: "Global",
    theme,
  });
  const oAuthProvider = { clientId: "fair", clientSecret: "hush", vouchesForEmails: false };
  const $set = {
    printLogoImageId,
    globalStyleSettingId,
    fromName: "The fair",
    keywords: "fair",
    isSsoEnabled: true,
    oAuthProvider,
  };
  communities.update(baseId, { $set });
  // Two profiles differ in the administrator flag, and the last assertion expects Ada's alone.
  for (const [firstName, isAdmin] of [["Ada", true] as const, ["Bob", false] as const])
    getCollection("users").findOrCreatePersonProfile(
      { email: `${firstName}@example.org`, accountId, communityId: baseId },
      { firstName, lastName: "Lee", membership: { isAdmin } },
      { firstName, lastName: "Lee" },
    );
  const communityId = copy(
    "PEOPLE_PROFILE_ADMINS",
    "STYLES_LOGO",
    "COMMUNICATION_SETTINGS",
    "METADATA_SEO_SETTINGS",
    "SINGLE_SIGN_ON_SETTINGS",
  );
  const community = communities.findOne(communityId);
  expect(community).toMatchObject({ fromName: "The fair", keywords: "fair", isSsoEnabled: true });
  const { clientSecret = "", ...provider } = community?.oAuthProvider ?? {};
  expect(provider).toEqual({ clientId: "fair", vouchesForEmails: false });
  // The secret is not stored as plain text, and decrypting it once gives it back. A copy that
  // encrypted the stored value again would fail the second part.
  expect([clientSecret === "hush", decrypt(clientSecret)]).toEqual([false, "hush"]);
  // The base has a print logo but no ordinary one, and the new event must not get a reference for
  // the one that is lacking.
  expect(community?.logoImageId).toBeUndefined();
  expect(community?.printLogoImage()).toMatchObject({ communityId, url: image.url });
  expect(community?.printLogoImage()).not.toHaveProperty("userId");
  expect(community?.getGlobalStyleSetting()).toMatchObject({ communityId, theme });
  const people = getCollection("people-profiles").find({ communityId });
  expect(people.map((person) => [person.firstName, person.membership?.isAdmin])).toEqual([["Ada", true]]);
});

test("a new event keeps its own description, and no mails go out in the other one's name", () => {
  // No sender name is set here, unlike in the test before, where a chosen one is taken over. The
  // new event is expected to send under its own name.
  communities.update(baseId, { $set: { description: "As it was", keywords: "fair" } });
  const community = communities.findOne(
    communities.insert({
      accountId,
      name: "This year",
      description: "As it will be",
      baseCommunityId: baseId,
      featuresToCopy: ["COMMUNICATION_SETTINGS", "METADATA_SEO_SETTINGS"],
    }),
  );
  expect(community).toMatchObject({
    fromName: "This year",
    description: "As it will be",
    keywords: "fair",
  });
});
