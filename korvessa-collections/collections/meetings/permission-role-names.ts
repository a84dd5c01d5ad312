import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { TARGET_ROLES } from "korvessa-utilities/constants/permissions";

type Kind = Readonly<{
  parentId?: unknown;
  isPrivate?: unknown;
  isRestricted?: unknown;
  mandatory?: unknown;
  isDryRun?: unknown;
  isChildTradeShow?: unknown;
}>;

/** What decides the names. */
export const KIND_FIELDS = [
  "parentId",
  "isPrivate",
  "isRestricted",
  "mandatory",
  "isDryRun",
  "isChildTradeShow",
] as const satisfies readonly (keyof Kind)[];

/** As what permissions speak of a meeting. A booth is open to whom its trade show is, also if that is restricted. */
export function getMeetingPermissionRoleNames(meeting: Kind): string[] {
  const { MEETING, MEETINGS_PRIVATE, MEETING_DRY_RUN, MEETINGS_RESTRICTED } = TARGET_ROLES;
  const { parentId, isPrivate, isRestricted, mandatory, isDryRun, isChildTradeShow } = meeting;
  const isRestrictedItself = (isRestricted || mandatory) && !isChildTradeShow;
  const names = [
    isPrivate ? MEETINGS_PRIVATE : MEETING,
    ...(isDryRun ? [MEETING_DRY_RUN] : []),
    ...(isChildTradeShow && typeof parentId === "string" ? namesOf(parentId) : []),
    ...(isRestrictedItself ? [MEETINGS_RESTRICTED] : []),
  ];
  return [...new Set(names)];
}

/** The labels by which permissions know a meeting: a booth has those of its trade show too. */
export function getMeetingPermissionLabels({ labelsIds, parentId, isChildTradeShow }: Fields): unknown[] {
  const isBooth = isChildTradeShow && typeof parentId === "string";
  const tradeShow = isBooth ? getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(parentId) : undefined;
  return [labelsIds ?? [], tradeShow?.labelsIds ?? []].flat();
}

function namesOf(meetingId: string): string[] {
  const roles = getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId)?.getRoles() ?? [];
  return roles.flatMap(({ name }) => (name && name !== TARGET_ROLES.MEETINGS_RESTRICTED ? [name] : []));
}
