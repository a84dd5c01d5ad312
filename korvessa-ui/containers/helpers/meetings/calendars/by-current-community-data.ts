import byCurrentCommunityData from "korvessa-ui/containers/helpers/by-current-community-data";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";

type Needed = Readonly<{
  community: Pick<RecordIn<"communities">, "useAttendeeTimeZone" | "timeZone">;
  personId?: string | null | undefined;
}>;

const ownTimeZone = (): string => Intl.DateTimeFormat().resolvedOptions().timeZone;

/** Brings the days on which something takes place, as the clocks of the event or of the reader have them. */
export default byCurrentCommunityData({
  collection: COLLECTIONS_NAMES.MEETINGS_CALENDARS,
  propName: "calendar",
  publicationName: "meetings/calendars#byCurrentCommunity",
  singular: true,
  shouldBlock: true,
  filterBy: ({ community, personId }: Needed) => ({
    timeZone: community.useAttendeeTimeZone && !isAdmin ? ownTimeZone() : community.timeZone,
    ...(personId && { personId }),
  }),
});
