/*
 * Checks what a scanned code resolves to, who may scan, and how a community's game rules show on a
 * page and in a score. The tests share one community and one person id, while the collections are
 * created again before each test. The tested functions reach those collections by name, so a test
 * prepares its case by inserting records first.
 */
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import { getGameActivitiesOnPage, getScoreActivityLabelForCommunity } from "korvessa-utilities/common/game";
import {
  getEntityDataByQrCode,
  isLeadRetrievalNotAvaiableForOrganization,
  isScannerNotAllowedForCheckIn,
  isSuperStaff,
} from "korvessa-utilities/common/scanner";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import { beforeEach, expect, test } from "vitest";

const communityId = randomId();
/**
 * Agenda check-in is left out, so the check-in results rest on `isEventCheckInEnabled`.
 * JOIN_MEETING has no label of its own, which the last test relies on.
 */
const community = {
  _id: communityId,
  accountId: randomId(),
  isEventCheckInEnabled: true,
  isSomeFeatureEnabled: () => true,
  gameSettings: {
    activityRules: { ANSWER_SURVEY: { points: 5, label: "Vote" }, JOIN_MEETING: { points: 0 } },
  },
};

class ProfilesCollection extends DocumentCollection {
  /**
   * Reads `person`, declared further down; this works because the call comes from a test, after
   * the module has loaded. The person is returned even for an unknown code, so callers must look
   * at `isSuccess` first.
   */
  getDataByQrCode = (code: string) => ({
    isSuccess: code === person || code === "badge 7",
    person: { _id: person },
  });
}
const person = randomId();

beforeEach(() => {
  testStore();
  for (const name of Object.values(COLLECTIONS_NAMES)) new DocumentCollection(name);
  // Must follow the loop, which has already made a plain collection under this name; this later
  // one has to take its place for the codes above to be known.
  new ProfilesCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
});

test("a code stands only for what belongs to the community", () => {
  const [organization, foreign, survey, meeting] = [randomId(), randomId(), randomId(), randomId()];
  const organizations = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS);
  for (const _id of [organization, foreign]) organizations.insert({ _id });
  const profiles = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES);
  profiles.insert({ organizationId: organization, communityId });
  // This organization exists, but its profile lies in another community, so the lookup by both ids
  // finds nothing and the code fails.
  profiles.insert({ organizationId: foreign, communityId: "other" });
  getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES).insert({ _id: survey, communityId });
  getCollection(COLLECTIONS_NAMES.MEETINGS).insert({ _id: meeting, communityId });

  const read = (decoded: unknown) => getEntityDataByQrCode(decoded, community);
  // "badge 7" does not have the form of an id. It succeeds because the people profiles are asked
  // before that form is checked.
  for (const code of [person, "badge 7"])
    expect(read(code)).toEqual({ isSuccess: true, person: { _id: person } });
  expect(read(organization)).toEqual({ isSuccess: true, organization: { _id: organization } });
  expect(read(survey)).toMatchObject({ isSuccess: true, surveyInstance: { _id: survey } });
  expect([read(meeting), read(communityId)]).toEqual([{ isSuccess: true }, { isSuccess: true }]);
  // The foreign and the random id pass the id pattern but match no record here, and the web
  // address fails the pattern. The last three are turned away before any collection is asked, so
  // an object never gets into a selector.
  for (const decoded of [foreign, randomId(), "https://example.com", "", undefined, { $ne: null }]) {
    expect(read(decoded)).toEqual({ isSuccess: false });
  }
});

test("who may scan for what", () => {
  const staff = { membership: { isEventStaff: true } };
  const attendee = { membership: {} };
  const booth = { enabledForLeadRetrieval: true };
  expect([
    isScannerNotAllowedForCheckIn(community, staff),
    isScannerNotAllowedForCheckIn(community, attendee),
    isScannerNotAllowedForCheckIn(community, undefined),
  ]).toEqual([false, true, true]);
  // Both the community's feature and the organization's own flag are needed; the second and third
  // cases each lack one.
  expect([
    isLeadRetrievalNotAvaiableForOrganization(community, booth),
    isLeadRetrievalNotAvaiableForOrganization(community, {}),
    isLeadRetrievalNotAvaiableForOrganization({ ...community, isSomeFeatureEnabled: () => false }, booth),
  ]).toEqual([false, true, true]);
  expect([
    isSuperStaff({ community, personProfile: staff, organizationProfile: booth }),
    isSuperStaff({ community, personProfile: staff, organizationProfile: undefined }),
  ]).toEqual([true, false]);
});

test("a page offers the activities that earn points there", () => {
  const page = { _id: randomId(), systemPageType: TYPES.MEETING_DETAILS };
  const meetingId = randomId();
  // A function, so that the same question can be asked before and after the survey is inserted.
  const offered = () => getGameActivitiesOnPage(page, community, { meetingId });
  expect(offered()).toBeUndefined();
  getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES).insert({ communityId, entityId: meetingId });
  expect(offered()).toMatchObject({
    activitiesOnPage: [{ value: "ANSWER_SURVEY" }],
    activityRules: { ANSWER_SURVEY: { points: 5, label: "Vote", awardFrequency: "ONCE" } },
  });
});

test("a score is named as its community names it", () => {
  const { gameSettings } = community;
  getCollection(COLLECTIONS_NAMES.COMMUNITIES).insert({ _id: communityId, gameSettings });
  // The three cases are a label from the community's rules, a rule without one, which falls back
  // to a general text, and an unknown activity, which gives an empty text.
  const labels = ["ANSWER_SURVEY", "JOIN_MEETING", "unknown"].map((activity) =>
    getScoreActivityLabelForCommunity({ activity, communityId }),
  );
  expect(labels).toEqual(["Vote", "Add a session to your agenda", ""]);
});
