/*
 * Checks which figure a metric gives, and which names its items bear, for a scope, a filter, both
 * or neither. One metric has figures at each level and a scope without items; the other has a
 * total alone, which sets missing data apart from data without a match.
 */
import { Metric } from "korvessa-collections/models/metric";
import { expect, test } from "vitest";

const item = (key: string, value: number, fileName = key) => ({
  key,
  value,
  info: { fileName, isVideo: key === "b" },
});
/**
 * The fractions make the rounding visible: 2.5 is expected as 3, 1.4 as 1 and 7.2 as 7.
 */
const metric = new Metric({
  _id: "m",
  type: "downloads",
  communityId: "c",
  value: 2.5,
  filteredData: [item("a", 1.4)],
  scopedData: [
    { scope: "acme", value: 7.2, filteredData: [item("a", 3, "Acme's"), item("b", 4)] },
    { scope: "oldco", value: 5, filteredData: [item("a", 5)] },
    { scope: "empty" },
  ],
});
const bare = new Metric({ _id: "n", type: "visits", communityId: "c", value: 1 });
const isA = ({ key }: { key?: string | undefined }) => key === "a";
const isZ = () => false;

test.each([
  [metric, {}, 3],
  [metric, { filter: isA }, 1],
  [metric, { filter: isZ }, 0],
  [metric, { scope: "acme" }, 7],
  [metric, { scope: "acme", filter: isA }, 3],
  [metric, { scope: "empty", filter: isA }, 0],
  [metric, { scope: "nowhere" }, 0],
  [bare, {}, 1],
  [bare, { scope: "acme" }, 0],
  [bare, { filter: isA }, 0],
])("%# a figure is the community's, a scope's or an item's", (of, choice, value) => {
  expect(of.getValue(choice)).toBe(value);
});

test("items bear the names that a scope knows", () => {
  const name = (key: string, fileName: string | undefined) => ({
    key,
    name: fileName,
    isVideo: fileName && key === "b",
  });
  // Items come from all the scopes but their names from acme alone, so the item a of oldco is also
  // called Acme's.
  expect(metric.getItems({ scope: "acme" })).toEqual([
    name("a", "Acme's"),
    name("b", "b"),
    name("a", "Acme's"),
  ]);
  // Without a scope, names are sought in the metric's own filteredData, which holds only a; so b
  // stays in the list, but nameless.
  expect(metric.getItems()[1]).toEqual(name("b", undefined));
  expect(bare.getItems()).toEqual([]);
  expect(metric.getInfo({ scope: "nowhere", filter: isA })).toBeNull();
  expect(metric.getFilteredDataWithScope({ scope: "oldco" })).toEqual([{ ...item("a", 5), scope: "oldco" }]);
  expect(metric.getFilteredDataWithScope({ scope: "nowhere" })).toBeUndefined();
  expect(metric.getScopes()).toEqual(["acme", "oldco", "empty"]);
});
