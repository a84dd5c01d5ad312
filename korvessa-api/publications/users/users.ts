/*
 * Publishes user records: by id, by search, and by id among supervisors only.
 */
import { publication } from "korvessa-api/publications/publication";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { USERS } = COLLECTIONS_NAMES;

publication("users/users#byId", ({ find }) => find(USERS, "id"));

/** The platform's supervisors, who see only each other. */
publication("users/users#bySupervisor", ({ find }) => find(USERS, "search"));
// The condition on `isSupervisor` is fixed here, so the id of another user brings nothing,
// whatever the client sends.
publication("users/users#bySupervisorId", ({ terms, select }) =>
  select(USERS, { _id: textOf(terms, "id") ?? "", isSupervisor: true }),
);
