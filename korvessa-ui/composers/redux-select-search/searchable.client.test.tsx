/*
 * Mounts a select that offers people while its search runs over their profiles, and follows it
 * through one search. Each render pushes its properties to `seen`, so the test reads the newest
 * entry and calls the handlers it finds there. The steps build on each other and cannot be
 * reordered.
 */
import store from "imports/ui/store";
import { searchable } from "korvessa-ui/composers/redux-select-search/searchable";
import { byIds } from "korvessa-ui/containers/helpers/people/by-ids-data";
import profilesBySearch from "korvessa-ui/containers/helpers/profiles/by-search-data";
import { visitEvent } from "korvessa-ui/containers/testing/event-site";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { openPage, settle } from "korvessa-ui/testing";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { afterAll, expect, test, vi } from "vitest";

const { id, nameOf, leave } = await visitEvent();
const { draw, close } = openPage(store);
afterAll(() => {
  close();
  leave();
});

type Select = Readonly<{
  foundEntities: readonly Readonly<{ _id: string }>[];
  onSelectSearch: (query: string) => void;
  onSelectAddIds: (ids: string) => void;
}>;

const seen: Select[] = [];
const PersonSelect = searchable({
  byIds,
  bySearch: profilesBySearch,
  collection: COLLECTIONS_NAMES.PEOPLE,
  searchCollection: COLLECTIONS_NAMES.PEOPLE_PROFILES,
  // The two collections differ, so a found profile counts only through the person it names, who is
  // then loaded by id.
  idTransformer: ({ personId }) => personId,
  excludeBlank: ["lastName"],
})((select: Select) => void seen.push(select));

/**
 * Retries until the latest render offers exactly these people. Sorting makes their order
 * irrelevant: "BC" stands for "person B" and "person C".
 */
const offered = (letters: string) =>
  vi.waitFor(() =>
    expect(
      seen
        .at(-1)
        ?.foundEntities.map(({ _id }) => nameOf(_id))
        .toSorted(),
    ).toEqual(letters.split("").map((letter) => `person ${letter}`)),
  );

test("a select offers whom one has chosen and whom one looks for", async () => {
  draw(
    <OfflineContext value>
      <PersonSelect name="speaker" communityId={id("communityId")} value={[id("person B")]} />
    </OfflineContext>,
  );
  await offered("ABCDEFGHIJ");
  settle(() => seen.at(-1)?.onSelectSearch("dr c"));
  // B is offered as the present value, C as the result.
  await offered("BC");
  settle(() => seen.at(-1)?.onSelectAddIds(id("person C")));
  await offered("ABCDEFGHIJ");
  // A property that a step forgets to remove would show up here.
  expect(Object.keys(seen.at(-1) ?? {}).toSorted()).toEqual([
    "communityId",
    "foundEntities",
    "lastSearchQuery",
    "name",
    "onFilterOption",
    "onResetSearch",
    "onSelectAddIds",
    "onSelectSearch",
    "value",
  ]);
});
