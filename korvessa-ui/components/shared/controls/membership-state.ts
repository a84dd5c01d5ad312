import type { RecordIn } from "korvessa-ui/containers/helpers/container";

type Meeting = Pick<
  RecordIn<"meetings">,
  "canceledAt" | "mandatory" | "isClosedToNewcomers" | "isOverCapacity" | "enabledForWaitList"
>;
type Membership = Pick<
  RecordIn<"meetings-memberships">,
  "isWaitListed" | "includesAttendeeRole" | "checkedInAt"
>;

/** The icons of what a member is told about their place in a meeting. */
export const SCHEDULE_CONTROL_ICON_CLASSES = {
  canceled: "fal fa-times",
  full: "fal fa-ban",
  waiting: "fal fa-clock",
  mandatory: "fal fa-lock",
  participating: "fal fa-user-check",
  joined: "fal fa-check",
} as const;

export type MembershipState = Readonly<{
  /** What the member is told. */
  status?: Readonly<{ key: keyof typeof SCHEDULE_CONTROL_ICON_CLASSES; text: string }>;
  /** What a click does, and the button's text. */
  action?: Readonly<{ text: string; does: "join" | "leave" | "signIn" }>;
}>;

const LEAVE = { text: "Leave", does: "leave" } as const;

/** How somebody stands to a public meeting, and what they can do about it. */
export function membershipState(
  meeting: Meeting,
  membership: Membership | null | undefined,
  isLoggedIn: boolean,
): MembershipState {
  if (meeting.canceledAt) return { status: { key: "canceled", text: "Canceled" } };
  if (!membership) {
    if (meeting.isClosedToNewcomers()) return {};
    const isFull = meeting.isOverCapacity();
    if (isFull && !meeting.enabledForWaitList) return { status: { key: "full", text: "Full" } };
    if (!isLoggedIn) return { action: { text: "Sign in to join", does: "signIn" } };
    return { action: { text: isFull ? "Join wait list" : "Join", does: "join" } };
  }
  if (membership.isWaitListed) return { status: { key: "waiting", text: "On the wait list" }, action: LEAVE };
  if (meeting.mandatory) return { status: { key: "mandatory", text: "For everybody" } };
  if (!membership.includesAttendeeRole()) return { status: { key: "participating", text: "Taking part" } };
  // Leaving would take attendance and credits away.
  if (membership.checkedInAt) return { status: { key: "joined", text: "Checked in" } };
  return { status: { key: "joined", text: "Joined" }, action: LEAVE };
}
