import { MEMBERSHIP_STATUS } from "korvessa-utilities/constants/private-meeting";
import type { IntlShape } from "korvessa-vendor/react-intl";

/** The answers to an invitation with the words for them; the first whose roles hold the role counts. */
const ANSWERS = [
  { status: MEMBERSHIP_STATUS.ACCEPTED, id: "membership.status.accepted", defaultMessage: "accepted" },
  {
    status: MEMBERSHIP_STATUS.UNRESPONDED,
    id: "membership.status.unresponded",
    defaultMessage: "not responded",
  },
  { status: MEMBERSHIP_STATUS.DECLINED, id: "membership.status.declined", defaultMessage: "declined" },
];

/** How somebody with this role has answered the invitation; a role without an answer is given back. */
export function formatMembershipRole(roleKey: string, intl: Pick<IntlShape, "formatMessage">): string {
  const answer = ANSWERS.find(({ status }) => status.roles.some((role) => role === roleKey));
  return answer ? intl.formatMessage({ id: answer.id, defaultMessage: answer.defaultMessage }) : roleKey;
}
