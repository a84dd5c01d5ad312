import { ROLES_KEYS, type RoleKey } from "./roles";
import { table, valuesOf } from "./table";

export type PrivateMeetingStatus = Readonly<{
  value: string;
  roles: readonly RoleKey[];
  /** The place in lists. */
  position: number;
}>;

/** The answers to the invitation to a private meeting, each with the roles that mean it. */
export const MEMBERSHIP_STATUS = table({
  ACCEPTED: {
    value: "accepted",
    roles: [ROLES_KEYS.ATTENDEE, ROLES_KEYS.REQUESTOR, ROLES_KEYS.SPEAKER],
    position: 1,
  },
  UNRESPONDED: { value: "tentative", roles: [ROLES_KEYS.UNRESPONDED], position: 2 },
  DECLINED: { value: "declined", roles: [ROLES_KEYS.DECLINED], position: 2 },
});

const STATUSES = valuesOf<PrivateMeetingStatus>(MEMBERSHIP_STATUS);

export const PRIVATE_MEETING_ROLES = table(STATUSES.flatMap(({ roles }) => roles));

export const PRIVATE_MEETING_STATUS_BY_ROLES: Readonly<Partial<Record<string, PrivateMeetingStatus>>> = table(
  Object.fromEntries(STATUSES.flatMap((status) => status.roles.map((role) => [role, status]))),
);

/** The roles that a public meeting's details don't list among its speakers. */
export const PRIVATE_MEETING_ROLES_KEYS: readonly RoleKey[] = table([
  ROLES_KEYS.ATTENDEE,
  ROLES_KEYS.UNRESPONDED,
  ROLES_KEYS.TENTATIVE,
]);

/** With how many free places left a meeting counts as nearly full. */
export const CAPACITY_WARNING_BUFFER = 5;
