/*
 * Drives the filter form through a real page and store, from a saved filter to the values that
 * reach `onSaveFilter`. The tests that draw share one page and store, opened at the top, and put
 * the records they need into the collections first. The form settles asynchronously, so what is
 * shown or saved is awaited with `vi.waitFor`. The last test calls the function that picks a value
 * field directly and draws nothing.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections/communities/communities";
import "korvessa-collections/collections/labels/label-sets";
import "korvessa-collections/collections/labels/labels";
import "korvessa-collections/collections/meetings/meetings";
import { Filter } from "korvessa-collections/models/filter";
import { getCollection } from "korvessa-platform/collection/registry";
import { controlsOf } from "korvessa-ui/components/forms/testing";
import { ListFilter } from "korvessa-ui/components/shared/lists/list-filter/list-filter";
import { getFieldValueByAttribute } from "korvessa-ui/components/shared/lists/list-filter/field-value";
import { openPage } from "korvessa-ui/testing";
import { IntlProvider } from "korvessa-vendor/react-intl";
import { expect, test, vi } from "vitest";

openCache();
const { page, draw } = openPage(store);
const { write, click } = controlsOf(page);

/**
 * `title` names no filter type and so gets the default value field, while `points` asks for a
 * number.
 */
const ATTRIBUTES = [
  { name: "title", label: "Job title" },
  { name: "points", label: "Points", filterType: "Number" },
];
/**
 * The number is held as the text "5" with its type beside it, and is expected to be saved in the
 * same way. No sort is given, so the form has to fill one in.
 */
const SAVED = new Filter({
  _id: "filter",
  name: "Engineers",
  searchBy: [
    { fieldKey: "title", field: "title", comparator: "$regex", value: "engineer" },
    { fieldKey: "points", field: "points", comparator: "$gt", value: "5", type: "Number" },
  ],
});

test("a saved filter is changed rule by rule, and says what is missing", async () => {
  const onSaveFilter = vi.fn();
  draw(
    <IntlProvider locale="en" onError={() => {}}>
      <ListFilter
        attributes={ATTRIBUTES}
        filterTarget="people"
        filters={[SAVED]}
        filter={SAVED}
        onSaveFilter={onSaveFilter}
      />
    </IntlProvider>,
  );
  const count = (label: string): number => page.querySelectorAll(`[aria-label="${label}"]`).length;
  // Two rules have two remove buttons between them but a single add button, which stands on the
  // last row.
  await vi.waitFor(() => expect([count("Remove the rule"), count("Add a rule")]).toEqual([2, 1]));
  click('[aria-label="Add a rule"]');
  // The row just added is empty, so this attempt must be refused. Waiting for the message first
  // makes sure that validation has run before the handler is checked.
  click("[type=submit]");
  await vi.waitFor(() => expect(page.textContent).toContain("Complete the rule or remove it"));
  expect(onSaveFilter).not.toHaveBeenCalled();
  // New rows go to the end, so the empty one is the third child. Without it the remaining rules
  // are complete and the form can be sent.
  click(".collections-filter_rule:nth-child(3) [aria-label='Remove the rule']");
  write("input[name=name]", "Busy engineers");
  // The last part of the switch stands for any rule, hence `disjunctive: true` below.
  click(".collections-filter_combine > :last-child");
  click("[type=submit]");
  // Exactly one call shows that the refused attempt never got through. The sort by `lastName` is
  // the default for the `people` target, as the saved filter has none.
  await vi.waitFor(() =>
    expect(onSaveFilter).toHaveBeenCalledExactlyOnceWith({
      _id: "filter",
      name: "Busy engineers",
      disjunctive: true,
      searchBy: [
        expect.objectContaining({ field: "title", comparator: "$regex", value: "engineer" }),
        expect.objectContaining({ field: "points", comparator: "$gt", value: "5", type: "Number" }),
      ],
      sortBy: [{ field: "lastName", order: 1 }],
    }),
  );
});

test("who may only read a filter can change none of its rules", async () => {
  const communityId = "community000000001";
  getCollection("communities").table.insert({ _id: communityId, timeZone: "UTC" });
  store.dispatch({ type: "AUTH_SET_SCOPE", payload: { communityId } });
  // One rule for each kind of value field. Dates are not listed because they share the field of
  // yes-or-no questions. Each name serves as key, label and filter type at once.
  const kinds = ["String", "Number", "Boolean", "List", "Meeting"];
  const filter = new Filter({
    _id: "kinds",
    name: "Kinds",
    searchBy: kinds.map((type) => ({ fieldKey: type, field: type, comparator: "$eq", type })),
    sortBy: [{ field: "String", order: 1 }],
  });
  draw(
    <IntlProvider locale="en" onError={() => {}}>
      <ListFilter
        attributes={kinds.map((kind) => ({ name: kind, label: kind, filterType: kind }))}
        filters={[filter]}
        filter={filter}
        readOnly
      />
    </IntlProvider>,
  );
  // Three controls for each rule, and two for the order.
  const inputs = () => [...page.querySelectorAll<HTMLInputElement>(".collections-filter_rules input")];
  // Five rules and one sort make 3 * 5 + 2 = 17 inputs. The count has to be awaited first: on a
  // page still empty, the next check would find no enabled input and pass for nothing.
  await vi.waitFor(() => expect(inputs()).toHaveLength(3 * kinds.length + 2));
  expect(inputs().filter(({ disabled }) => !disabled)).toEqual([]);
});

test("a rule says when the label for which it asks has been removed", async () => {
  // A mapped attribute of labels takes its key from the set, so this `key` is what the rule's
  // `fieldKey` has to match.
  getCollection("labels-labelSets").table.insert({ _id: "topics", key: "topics" });
  getCollection("labels").table.insert({ _id: "housing", labelSetId: "topics", name: "Housing" });
  // The value doubles as the filter's `_id`, so the second call mounts a new form instead of
  // keeping the values of the first.
  const show = (value: string): void =>
    draw(
      <IntlProvider locale="en" onError={() => {}}>
        <ListFilter
          attributes={[{ name: "topics", label: "Topics", type: "Labels", labelSetId: "topics" }]}
          filters={[]}
          filter={
            new Filter({
              _id: value,
              name: value,
              searchBy: [{ fieldKey: "topics", comparator: "$eq", value }],
            })
          }
        />
      </IntlProvider>,
    );
  // `housing` is the one label in the set, so `streets` is missing from its options.
  show("streets");
  await vi.waitFor(() => expect(page.textContent).toContain("The label of this rule was removed"));
  show("housing");
  await vi.waitFor(() => expect(page.textContent).not.toContain("was removed"));
});

test("a question of another kind is refused by its name", () => {
  // Wrapped in a function, since `expect` has to make the call itself to catch what it throws.
  const ask = () => getFieldValueByAttribute({ filterType: "My Agenda", label: "Mine" }, "value", {});
  expect(ask).toThrow("Unsupported filter type My Agenda, label Mine");
});
