import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MEETINGS_MEMBERSHIPS } = COLLECTIONS_NAMES;

/* Who takes part in meetings. Whoever may see a meeting sees this too, but for those who hide. */

publication("meetings/memberships#byId", ({ find }) => find(MEETINGS_MEMBERSHIPS, "id"));
publication("meetings/memberships#byAgenda", ({ find }) => find(MEETINGS_MEMBERSHIPS, "agenda"));
publication("meetings/memberships#byOwner", ({ find }) => find(MEETINGS_MEMBERSHIPS, "owner"));
publication("meetings/memberships#byMeeting", ({ find }) => find(MEETINGS_MEMBERSHIPS, "meeting"));
publication("meetings/memberships#byPeopleIds", ({ find }) => find(MEETINGS_MEMBERSHIPS, "peopleIds"));
