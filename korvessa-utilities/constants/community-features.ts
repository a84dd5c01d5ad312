/*
 * Names the features a community can switch on and derives the rest from that one table: the
 * types, the list of stored values, the feature that a permission target depends on, and the
 * starting set for each community type. The last two hold whole entries rather than their texts,
 * so code that compares them with a community's `features` has to read `value` first. An event
 * starts from the full table minus a few exceptions, whereas a container starts from an explicit
 * list.
 */
import { COMMUNITY_TYPES, type CommunityType } from "./community-types";
import { TARGET_ROLES } from "./permissions";
import { storedValuesOf, table, valuesOf, type ValueOf } from "./table";

/** What a community can have switched on. The values stand in the community's `features`. */
export const COMMUNITY_FEATURES = table({
  AUTO_SCHEDULE: { value: "AUTO_SCHEDULE", name: "Auto scheduler" },
  AUTOPLAY: { value: "AUTOPLAY", name: "Autoplay videos" },
  CALL_NOW: { value: "CALL_NOW", name: "Direct calls" },
  CHECK_IN: { value: "CHECK_IN", name: "Check-in" },
  EDIT_SYSTEM_PAGES: { value: "EDIT_SYSTEM_PAGES", name: "Edit system pages" },
  EMERGENCY_DISABLE_CHAT: { value: "EMERGENCY_DISABLE_CHAT", name: "Emergency: chats switched off" },
  FACILITIES: { value: "FACILITIES", name: "Facilities" },
  GAMIFICATION: { value: "GAMIFICATION", name: "Gamification" },
  LEAD_RETRIEVAL: { value: "LEAD_RETRIEVAL", name: "Lead retrieval" },
  MEETINGS: { value: "MEETINGS", name: "Meetings" },
  MEETINGS_ZEMLO: { value: "MEETINGS_ZEMLO", name: "Virtual meetings" },
  MEETINGS_MESSAGES: { value: "MEETINGS_MESSAGES", name: "Meeting discussions" },
  MEETINGS_PRIVATE: { value: "MEETINGS_PRIVATE", name: "Private meetings" },
  MEETINGS_VIDEO_UPLOAD: { value: "MEETINGS_VIDEO_UPLOAD", name: "Meeting videos" },
  OFFLINE: { value: "OFFLINE", name: "Offline mode" },
  ORGANIZATIONS: { value: "ORGANIZATIONS", name: "Organizations" },
  ORGANIZATION_MESSAGES: { value: "ORGANIZATION_MESSAGES", name: "Organization discussions" },
  SURVEYS: { value: "SURVEYS", name: "Surveys" },
  TALK_NOW: { value: "TALK_NOW", name: "Talk now" },
  TRADE_SHOW: { value: "TRADE_SHOW", name: "Virtual trade show" },
  WANT_TO_MEET: { value: "WANT_TO_MEET", name: "Want to meet" },
});
/**
 * A whole entry, with `value` and `name`; the type below is just the text that is stored.
 */
export type CommunityFeature = ValueOf<typeof COMMUNITY_FEATURES>;
export type CommunityFeatureValue = CommunityFeature["value"];

export const ALL_COMMUNITY_FEATURES_VALUES = storedValuesOf(COMMUNITY_FEATURES);

/** The feature without which nobody may do anything to a permission target, by the target's role name. */
export const FEATURE_BY_TARGET: Readonly<Record<string, CommunityFeature>> = table({
  [TARGET_ROLES.GAMIFICATION]: COMMUNITY_FEATURES.GAMIFICATION,
  [TARGET_ROLES.MEETINGS_PRIVATE]: COMMUNITY_FEATURES.MEETINGS_PRIVATE,
  [TARGET_ROLES.MEETINGS_PRIVATE_EDIT]: COMMUNITY_FEATURES.MEETINGS_PRIVATE,
  [TARGET_ROLES.MEETINGS_PRIVATE_LIST]: COMMUNITY_FEATURES.MEETINGS_PRIVATE,
  [TARGET_ROLES.MEETINGS_PRIVATE_MEMBERSHIP]: COMMUNITY_FEATURES.MEETINGS_PRIVATE,
  [TARGET_ROLES.WANT_TO_MEET]: COMMUNITY_FEATURES.WANT_TO_MEET,
});

/**
 * Kept out of a new event, which so starts with 19 of the 21 features. A feature added to the
 * table is on for new events unless it is also listed here. `EMERGENCY_DISABLE_CHAT` works in
 * reverse: having it switches chats off. The filter below compares by identity, so these must be
 * the table's own entries, not copies.
 */
const OPTED_INTO: readonly CommunityFeature[] = [
  COMMUNITY_FEATURES.EMERGENCY_DISABLE_CHAT,
  COMMUNITY_FEATURES.TRADE_SHOW,
];

/** What a new community starts with. A container only lists events and keeps their people. */
export const FEATURES_BY_COMMUNITY_TYPE: Readonly<Record<CommunityType, readonly CommunityFeature[]>> = table(
  {
    [COMMUNITY_TYPES.EVENT.value]: valuesOf(COMMUNITY_FEATURES).filter(
      (feature) => !OPTED_INTO.includes(feature),
    ),
    [COMMUNITY_TYPES.ACCOUNT_CONTAINER.value]: [
      COMMUNITY_FEATURES.EDIT_SYSTEM_PAGES,
      COMMUNITY_FEATURES.ORGANIZATIONS,
    ],
  },
);

export { setCheckInFields } from "./community-feature-hooks";
