import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { WANT_TO_MEET } = COLLECTIONS_NAMES;

/** Whom the reader would like to meet. */
publication("meetings/wantToMeet#search", ({ viewer: { personId }, terms, find }) =>
  find(WANT_TO_MEET, "search", { ...terms, personId }),
);
