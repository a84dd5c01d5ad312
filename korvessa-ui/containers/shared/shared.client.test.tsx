import store from "imports/ui/store";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import { labelsByLabelSetId } from "korvessa-ui/containers/helpers/labels/by-label-set-id-data";
import labelSetData from "korvessa-ui/containers/shared/label-set-data";
import { locationFieldData } from "korvessa-ui/containers/shared/resources/locations/location-field";
import { searchFilterSortData } from "korvessa-ui/containers/shared/search-filter-sort";
import { visitAsMember } from "korvessa-ui/containers/testing/member";
import { settle } from "korvessa-ui/testing";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { callOperation } from "korvessa-utilities/common/operation";
import { expect, test, vi } from "vitest";

const { id, page, show, communityId } = await visitAsMember();

test("a place for a meeting is searched for by its name; the present one is offered too", async () => {
  const location = { _id: "garden", name: "Garden", collectionName: "resources-locations" };
  const last = show(locationFieldData, { location, includeReservable: true });
  await vi.waitFor(() => expect(last()).toMatchObject({ enableSearch: true, locations: [location] }));
  settle(() => callOperation(last(), "onSearch", "Hall"));
  const searched = () => store.getState().table.get("privateMeetingLocationTable")?.get("searchBy");
  await vi.waitFor(() =>
    expect(searched()).toEqual([
      { field: "_searchCache.value", value: "Hall", comparator: "$regex", disjunctive: false },
      { field: "name", value: "Hall", comparator: "$regex", disjunctive: false },
    ]),
  );
  expect(show(locationFieldData, { location: { name: "At the lake" } })()).toMatchObject({ locations: [] });
});

test("a select of labels offers what others use most, beside what is suggested", async () => {
  const labels = show(labelsByLabelSetId()(), { communityId, labelSetId: id("tracks") });
  await vi.waitFor(() => expect(labels()).toMatchObject({ labels: ["blue", "red"] }));
  const given = adds("given", () => ({
    name: "labels",
    communityId,
    labelSetId: id("tracks"),
    suggestedLabelsIds: [id("blue")],
  }));
  const chosen = [{ key: id("red") }, { key: id("blue"), isUpdated: true }, { value: "new" }];
  const form = compose(withReduxForm({ form: "labels" }), given, labelSetData());
  expect(show(form, { initialValues: { labels: chosen } })()).toMatchObject({
    existingLabels: ["red"],
    popularLabels: ["red"],
    suggestedLabels: ["blue"],
  });
});

test("a search begins the list anew, and ends with its bar", () => {
  const called: unknown[][] = [];
  const list = adds("list", () => ({
    onSearchByFields: (filters?: unknown) => void called.push(["search", filters]),
    onQuickSkip: () => void called.push(["skip"]),
    onSort: (sorts: unknown) => void called.push(["sort", sorts]),
    onClearSearch: () => void called.push(["clear"]),
  }));
  const last = show(compose(list, searchFilterSortData), { labelSets: [], filterCount: 3 });
  expect(last()).toEqual({
    disableSearchAll: false,
    focusOnRender: false,
    filterCount: 3,
    onSearch: expect.any(Function),
  });
  callOperation(last(), "onSearch", { filters: ["f"], sorts: ["s"] });
  page.draw(null);
  expect(called).toEqual([["search", ["f"]], ["skip"], ["sort", ["s"]], ["clear"]]);
});
