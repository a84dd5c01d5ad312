import { publication } from "korvessa-api/publications/publication";
import { idsIn } from "korvessa-api/publications/terms";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MEETINGS_MEMBERSHIPS } = COLLECTIONS_NAMES;

/* Who takes part in meetings. Whoever may see a meeting sees this too, but for those who hide. */

publication("meetings/memberships#byId", ({ find }) => find(MEETINGS_MEMBERSHIPS, "id"));

/** The person's own places, and who has a role in the meetings. The latter all who see the same agenda share. */
publication("meetings/memberships#byAgenda", ({ terms, find }) => {
  const { meetingIds } = terms;
  const rolesIds = idsIn(terms, "rolesIds");
  return [
    find(MEETINGS_MEMBERSHIPS, "owner"),
    rolesIds.length > 0 && find(MEETINGS_MEMBERSHIPS, "meeting", { meetingIds, rolesIds }),
  ];
});
publication("meetings/memberships#byOwner", ({ find }) => find(MEETINGS_MEMBERSHIPS, "owner"));
publication("meetings/memberships#byMeeting", ({ find }) => find(MEETINGS_MEMBERSHIPS, "meeting"));
publication("meetings/memberships#byPeopleIds", ({ find }) => find(MEETINGS_MEMBERSHIPS, "peopleIds"));
