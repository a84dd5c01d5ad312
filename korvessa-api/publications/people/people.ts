import { publication } from "korvessa-api/publications/publication";
import { idsIn } from "korvessa-api/publications/terms";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { PEOPLE, PEOPLE_DEVICES } = COLLECTIONS_NAMES;

publication("people/people#byId", ({ find }) => find(PEOPLE, "id"));
publication("people/people#byIds", ({ find }) => find(PEOPLE, "ids"));

/** The phones on which somebody gets push messages: their own, for administrators anybody's. */
publication("people/devices#byIds", ({ terms, select }) =>
  select(PEOPLE_DEVICES, { playerId: { $in: idsIn(terms, "playerIds") } }),
);
