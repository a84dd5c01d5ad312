import { publication } from "korvessa-api/publications/publication";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { registerMethod } from "korvessa-platform/methods/registry";
import { getCollection } from "korvessa-platform/collection/registry";
import Permissions from "korvessa-collections/collections/permissions/permissions";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

/** A small event on a server that tests start as a process: visitors may see its people. */
const event = await TestEvent.start();
const { communityId } = event;
const { PEOPLE_PROFILES, PEOPLE_PROFILES_SEARCH } = COLLECTIONS_NAMES;

Permissions.createWithRoles({
  communityId,
  source: SOURCE_ROLES.ANONYMOUS,
  can: [CRUD.READ],
  target: TARGET_ROLES.ALL,
  group: GROUPS.PEOPLE_PROFILES,
});

getCollection(PEOPLE_PROFILES).table.remove({});
const letters = "abcdefghij".split("");
for (const letter of letters)
  event.store(PEOPLE_PROFILES, {
    _id: `${letter}Profile234567890`,
    personId: `${letter}Person2345678901`,
    communityId,
    lastName: letter.toUpperCase(),
    membership: {},
    _searchCache: [{ value: "cdg".includes(letter) ? "Pilot" : "Cook", ref: "job" }],
  });

publication("people/profiles#bySearch", ({ find }) =>
  find(PEOPLE_PROFILES, "search").published(PEOPLE_PROFILES_SEARCH),
);
publication("people/profiles#byPeopleIds", ({ find }) => find(PEOPLE_PROFILES, "peopleIds"));
publication("people/profiles#byPersonId", ({ find }) => find(PEOPLE_PROFILES, "personId"));
registerMethod("change", (lastName, field, value) =>
  getCollection(PEOPLE_PROFILES).table.update({ lastName }, { $set: { [String(field)]: value } }),
);

const address = event.server.http.address();
process.send?.({ port: typeof address === "object" ? address?.port : undefined, communityId });
