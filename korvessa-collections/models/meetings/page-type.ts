import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { type SystemPageType, TYPES } from "korvessa-utilities/constants/system-pages";

type Kind = Readonly<{
  isPrivate?: boolean | null | undefined;
  isVirtual?: boolean | null | undefined;
  isPoster?: boolean | null | undefined;
  isTradeShow?: boolean | null | undefined;
  isTalkNow?: boolean | null | undefined;
}>;

/** On which page a meeting is shown. Members find trade shows and open calls by their organisations. */
export function getMeetingPageType({
  isPrivate,
  isVirtual,
  isPoster,
  isTradeShow,
  isTalkNow,
}: Kind): SystemPageType {
  if (!isAdmin && (isTradeShow || (isTalkNow && !isPrivate))) return TYPES.TRADE_SHOW_ORGANIZATIONS;
  if (isVirtual || isPoster)
    return isPrivate ? TYPES.MEETINGS_VIRTUAL_PRIVATE_DETAILS : TYPES.MEETING_VIRTUAL_DETAILS;
  return isPrivate ? TYPES.MEETINGS_PRIVATE_DETAILS : TYPES.MEETING_DETAILS;
}
