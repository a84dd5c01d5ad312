import store from "imports/ui/store";
import { defaultConnection } from "korvessa-platform/client/default";
import bySearchData, {
  SEARCH_LOADING_SCOPE,
  type SearchAdded,
} from "korvessa-ui/containers/helpers/by-search-data";
import { visitEvent } from "korvessa-ui/containers/testing/event-site";
import { openPage } from "korvessa-ui/testing";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { setOnline } from "korvessa-utilities/lib/offline/offline";
import { afterAll, expect, test, vi } from "vitest";

const { communityId, call, leave } = await visitEvent();
const { draw, page, close } = openPage(store);
afterAll(() => {
  close();
  leave();
});

const People = bySearchData({
  collection: COLLECTIONS_NAMES.PEOPLE_PROFILES,
  searchCollection: COLLECTIONS_NAMES.PEOPLE_PROFILES_SEARCH,
  propName: "profiles",
  publicationName: "people/profiles#bySearch",
  unsubscribeOnChangeFilter: true,
})()(({ profiles = [], isLoading }: SearchAdded<"people-profiles", "profiles">) => (
  <p aria-busy={isLoading}>{profiles.map(({ lastName }) => lastName).join("")}</p>
));

const byName = [{ field: "lastName", order: 1 }];
const searchFor = (value: string) => [{ field: "searchAll", fieldKey: "searchAll", value }];
const shown = (text: string) =>
  vi.waitFor(() => expect(page.querySelector("[aria-busy=false]")?.textContent).toBe(text), 5000);

test("a visitor sees what the server has found for him, page by page, in its order and up to date", async () => {
  const pilots = searchFor("pilot");
  draw(<People communityId={communityId} sortBy={byName} limit={3} />);
  await shown("ABC");
  expect(store.getState().loadingBar[SEARCH_LOADING_SCOPE]).toBe(0);
  draw(<People communityId={communityId} sortBy={byName} limit={3} skip={6} />);
  await shown("GHI");
  draw(<People communityId={communityId} sortBy={byName} searchBy={pilots} limit={2} />);
  await shown("CD");
  await call("change", "C", "lastName", "Z");
  await shown("DG");
  await call("change", "D", "_searchCache", []);
  await shown("GZ");
});

test("without a connection the list shows what the browser has", async () => {
  defaultConnection().disconnect();
  setOnline(false);
  draw(<People communityId={communityId} sortBy={[{ field: "lastName", order: -1 }]} limit={10} />);
  await shown("ZG");
});
