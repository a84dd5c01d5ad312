import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What somebody has earned by attending, for themselves and for administrators. */
publication("meetings/ceuCredits#byPersonId", ({ find }) => find(COLLECTIONS_NAMES.CEU_CREDITS, "personId"));
