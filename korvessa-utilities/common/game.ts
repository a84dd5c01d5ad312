/*
 * Works out which activities earn points in a community and how they are named. A community's own
 * rules are laid over the built-in activities first; the activities offered by a page are then
 * picked by its type and kept where those applied rules have them. Labels of scores and open
 * surveys are looked up in collections at the time of the call, so their results follow the data
 * held there.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  type AwardFrequency,
  GAME_ACTIVITIES,
  GAME_POINTS_AWARD_FREQUENCIES,
  type GameActivity,
} from "korvessa-utilities/constants/games";
import { type RouteParameters, type SystemPageType, TYPES } from "korvessa-utilities/constants/system-pages";
import { table, valuesOf } from "korvessa-utilities/constants/table";

type ActivityRule = Readonly<{
  points?: number;
  label?: string;
  awardFrequency?: AwardFrequency;
  multiplier?: number;
}>;
export type ActivityRules = Readonly<Partial<Record<GameActivity, ActivityRule>>>;
type GameCommunity = Readonly<{
  _id?: string;
  gameSettings?: Readonly<{ activityRules?: ActivityRules }> | null;
}>;

const activities = valuesOf(GAME_ACTIVITIES);
/**
 * After merging, points, label and award frequency are certain to be there, while a multiplier may
 * still be missing.
 */
type AppliedRules = Partial<Record<GameActivity, Required<Omit<ActivityRule, "multiplier">> & ActivityRule>>;

/**
 * The activities with a community's rules applied, by activity. Those that earn nothing are left out, unless
 * somebody is about to change them.
 */
export function getCommonGameActivities(
  community: GameCommunity | null | undefined,
  includeWithoutPoints = false,
  activityRules: ActivityRules = community?.gameSettings?.activityRules ?? {},
): AppliedRules {
  const applied: AppliedRules = {};
  for (const activity of activities) {
    // The later spread wins field by field: over a built-in 5 points, { label: "Hi" } keeps the 5,
    // while { points: 0 } makes it 0 and the next line drops the activity.
    const rule = { ...activity, ...activityRules[activity.value] };
    if (includeWithoutPoints || rule.points > 0) applied[activity.value] = rule;
  }
  return applied;
}

const AWARD_FREQUENCY_TEXTS = table({
  [GAME_POINTS_AWARD_FREQUENCIES.ONCE]: "One time",
  [GAME_POINTS_AWARD_FREQUENCIES.EVERYTIME]: "Every time",
});

export const getAwardFrequencyText = (frequency: AwardFrequency): string => AWARD_FREQUENCY_TEXTS[frequency];

type Score = Readonly<{ activity?: string; customLabel?: string | null; communityId?: string }>;

/** What a score was given for, in the words of its community. */
export function getScoreActivityLabelForCommunity({ activity, customLabel, communityId }: Score): string {
  if (customLabel) return customLabel;
  const known = activities.find(({ value }) => value === activity);
  if (!known) return "";
  const community = communityId && getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  const rules = memberOf(memberOf(community, "gameSettings"), "activityRules");
  // With || rather than ??, an empty label in the rules also falls back to the built-in one.
  return textOf(memberOf(rules, known.value), "label") || known.label;
}

const { JOIN_MEETING, REQUEST_PRIVATE_MEETING, ACCEPT_PRIVATE_MEETING, ADD_PROFILE_PICTURE } =
  GAME_ACTIVITIES;
const { REQUEST_INFORMATION, ANSWER_SURVEY } = GAME_ACTIVITIES;
type Activity = (typeof activities)[number];

/** What can be done on a page of a type. Surveys are looked up: any page may have one. */
const ACTIVITIES_BY_PAGE: Readonly<Partial<Record<SystemPageType, readonly Activity[]>>> = {
  [TYPES.MEETINGS]: [JOIN_MEETING],
  [TYPES.MEETING_DETAILS]: [JOIN_MEETING],
  [TYPES.MEETING_VIRTUAL_DETAILS]: [JOIN_MEETING],
  [TYPES.MEETINGS_PRIVATE]: [REQUEST_PRIVATE_MEETING],
  [TYPES.ATTENDEE_DETAILS]: [REQUEST_PRIVATE_MEETING],
  [TYPES.MEETINGS_PRIVATE_DETAILS]: [ACCEPT_PRIVATE_MEETING],
  [TYPES.MEETINGS_VIRTUAL_PRIVATE_DETAILS]: [ACCEPT_PRIVATE_MEETING],
  [TYPES.ACCOUNT_SETTINGS]: [ADD_PROFILE_PICTURE],
  [TYPES.ORGANIZATION_DETAILS]: [REQUEST_INFORMATION],
};

type GamePage = Readonly<{ _id?: string; systemPageType?: SystemPageType | null }>;

function hasOpenSurvey(
  page: GamePage,
  communityId: string | undefined,
  routeParams: RouteParameters,
): boolean {
  // A survey may hang on the page or on whatever its route names: page "p" with { meeting: "m" }
  // asks for "p" and "m". Missing ids are dropped, as a null within $in would also match surveys
  // without an entityId.
  const entitiesIds = [page._id, ...Object.values(routeParams)].filter((id) => id != null);
  // $ne also matches surveys that have no isClosed field at all, so these count as open.
  const open = { communityId, entityId: { $in: entitiesIds }, isClosed: { $ne: true } };
  return getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES).findOne(open) !== undefined;
}

/** What earns points on a page, and by which rules; nothing when nothing does. */
export function getGameActivitiesOnPage(
  page: GamePage | null | undefined,
  community: GameCommunity | null | undefined,
  routeParams: RouteParameters = {},
): { activitiesOnPage: Activity[]; activityRules: AppliedRules } | undefined {
  if (!page || !community?.gameSettings) return undefined;
  const activityRules = getCommonGameActivities(community);
  const offered = page.systemPageType ? (ACTIVITIES_BY_PAGE[page.systemPageType] ?? []) : [];
  // filter makes a new array, so the push below leaves the shared table of page types untouched.
  const activitiesOnPage = offered.filter(({ value }) => activityRules[value]);
  // The rule is checked first, which spares the query where surveys earn nothing.
  if (activityRules.ANSWER_SURVEY && hasOpenSurvey(page, community._id, routeParams)) {
    activitiesOnPage.push(ANSWER_SURVEY);
  }
  return activitiesOnPage.length > 0 ? { activitiesOnPage, activityRules } : undefined;
}
