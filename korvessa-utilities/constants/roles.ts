import { COMMUNITY_FEATURES, type CommunityFeature } from "./community-features";
import { table, type ValueOf } from "./table";

/** How a person stands in a meeting. Every community has one meeting role for each of these keys. */
export const ROLES_KEYS = table({
  ATTENDEE: "attendee",
  CANCELED: "canceled",
  DECLINED: "declined",
  REQUESTOR: "requestor",
  SPEAKER: "speaker",
  TENTATIVE: "tentative",
  UNRESPONDED: "unresponded",
  TRADE_SHOW_HOST: "tradeShowHost",
});

export type RoleKey = ValueOf<typeof ROLES_KEYS>;

type Community = Readonly<{ isSomeFeatureEnabled(feature: CommunityFeature): boolean }>;

type RoleConfig = Readonly<{
  value: RoleKey;
  /** The word that stands for the role in texts about private meetings. */
  privateMeetingTokenText: string;
  /** Whether a community may remove the role; without it, it may. */
  isAllowedToRemove?: (community: Community) => boolean;
}>;

export const ROLES_KEYS_CONFIG: Readonly<Record<RoleKey, RoleConfig>> = table({
  [ROLES_KEYS.ATTENDEE]: { value: ROLES_KEYS.ATTENDEE, privateMeetingTokenText: "accepted" },
  [ROLES_KEYS.CANCELED]: { value: ROLES_KEYS.CANCELED, privateMeetingTokenText: "canceled" },
  [ROLES_KEYS.DECLINED]: { value: ROLES_KEYS.DECLINED, privateMeetingTokenText: "declined" },
  [ROLES_KEYS.REQUESTOR]: { value: ROLES_KEYS.REQUESTOR, privateMeetingTokenText: "requested" },
  [ROLES_KEYS.SPEAKER]: { value: ROLES_KEYS.SPEAKER, privateMeetingTokenText: "speaker" },
  [ROLES_KEYS.TENTATIVE]: { value: ROLES_KEYS.TENTATIVE, privateMeetingTokenText: "tentative" },
  [ROLES_KEYS.UNRESPONDED]: { value: ROLES_KEYS.UNRESPONDED, privateMeetingTokenText: "not responded" },
  [ROLES_KEYS.TRADE_SHOW_HOST]: {
    value: ROLES_KEYS.TRADE_SHOW_HOST,
    privateMeetingTokenText: "trade show host",
    isAllowedToRemove: (community: Community) =>
      !community.isSomeFeatureEnabled(COMMUNITY_FEATURES.TRADE_SHOW),
  },
});
