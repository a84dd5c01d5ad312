import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { DATA_MODEL_NAMES } from "korvessa-utilities/constants/data-import";
import { table } from "korvessa-utilities/constants/table";

/** The collection into which each data model brings its records. */
export const DATA_MODEL_NAMES_BY_COLLECTION = table({
  [COLLECTIONS_NAMES.PEOPLE_PROFILES]: [DATA_MODEL_NAMES.PEOPLE],
  [COLLECTIONS_NAMES.MEETINGS]: [
    DATA_MODEL_NAMES.AGENDA_PARENTS,
    DATA_MODEL_NAMES.AGENDA,
    DATA_MODEL_NAMES.PRIVATE_MEETINGS,
  ],
  [COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES]: [DATA_MODEL_NAMES.ORGANIZATIONS],
});
