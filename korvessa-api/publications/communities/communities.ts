import { publication } from "korvessa-api/publications/publication";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { COMMUNITIES } = COLLECTIONS_NAMES;

publication("communities/communities#byId", ({ viewer: { communityId }, select }) =>
  select(COMMUNITIES, { _id: communityId }),
);

/** The events of an account. Who chooses among them need not be in one yet. */
publication("communities/communities#bySearch", ({ find }) => find(COMMUNITIES, "search"));
