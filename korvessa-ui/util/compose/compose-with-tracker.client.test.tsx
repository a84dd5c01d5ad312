/*
 * Drives containers made by `composeWithTracker` and `compose` on a real page. A reactive variable
 * stands for the data, and the list of runs shows when a mapper was started, whether or not it
 * delivered. The tests cover waiting, restarting, late deliveries, errors and the order of
 * composers.
 */
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";
import { openPage, settle } from "korvessa-ui/testing";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { Component } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";
import { expect, test, vi } from "vitest";

type Person = Readonly<{ id: string; unwatched?: number }>;

const View = ({ id, text }: Person & Readonly<{ text: string }>) => (
  <p>
    {id} {text}
  </p>
);

/**
 * Without an argument the options stay empty, which differs from an empty list: then any changed
 * property restarts the mapper.
 */
function setUp(propsToWatch?: "id" | readonly "id"[]) {
  const source = new ReactiveVariable<string | undefined>(undefined);
  const runs: string[] = [];
  const cleanUp = vi.fn();
  const Container = composeWithTracker(
    ({ id }: Person, onData: OnData<{ text: string }>) => {
      // Noted before the source is read, so a run that delivers nothing counts as well.
      runs.push(id);
      const text = source.get();
      if (text !== undefined) onData(null, { text });
      return cleanUp;
    },
    propsToWatch === undefined ? {} : { propsToWatch },
  )(View);
  return { source, runs, cleanUp, Container, ...openPage() };
}

// The two runs are the first one, which finds no text, and the one after "one" is set. Setting
// "two" after the page is closed must not add a third.
test("a view waits for its data, follows them, and is left alone when it is gone", () => {
  const { source, runs, cleanUp, Container, page, draw, close } = setUp("id");
  draw(<Container id="a" />);
  expect(page.textContent).toBe("");
  settle(() => source.set("one"));
  expect(page.textContent).toBe("a one");
  close();
  expect(cleanUp).toHaveBeenCalledOnce();
  settle(() => source.set("two"));
  expect(runs).toEqual(["a", "a"]);
});

// `unwatched` changes in the second drawing and `id` in the third. Watching "id" restarts only at
// the third, an empty list at neither, and no list at both, hence "a", "a", "b".
test.each([
  ["one name", "id", ["a", "b"]],
  ["an empty list", [], ["a"]],
  ["no list", undefined, ["a", "a", "b"]],
] as const)("with %s of watched properties the mapper starts again as asked", (_, propsToWatch, expected) => {
  const { runs, Container, draw, close } = setUp(propsToWatch);
  draw(<Container id="a" unwatched={1} />);
  draw(<Container id="a" unwatched={2} />);
  draw(<Container id="b" unwatched={2} />);
  expect(runs).toEqual(expected);
  close();
});

test("what a mapper delivers for earlier properties is no longer wanted", () => {
  const deliveries = new Map<string, () => void>();
  const Container = composeWithTracker(
    ({ id }: Person, onData: OnData<{ text: string }>) => {
      // Each delivery is kept for later, so the test can choose the order in which they arrive.
      deliveries.set(id, () => onData(null, { text: `of ${id}` }));
    },
    { propsToWatch: "id" },
  )(View);
  const { page, draw, close } = openPage();
  draw(<Container id="a" />);
  draw(<Container id="b" />);
  settle(deliveries.get("b"));
  // The delivery for "a" comes last, yet its loader was stopped when `id` became "b". Were it
  // still accepted, the page would read "b of a".
  settle(deliveries.get("a"));
  expect(page.textContent).toBe("b of b");
  close();
});

test("an error that is delivered reaches the nearest boundary", () => {
  class Boundary extends Component<PropsWithChildren, { message?: string }> {
    override state: { message?: string } = {};
    static getDerivedStateFromError = (error: Error) => ({ message: error.message });
    override render = () => this.state.message ?? this.props.children;
  }
  const Container = composeWithTracker((_: Person, onData: OnData<{ text: string }>) =>
    onData(new Error("no data")),
  )(View);
  // React also logs an error that a boundary catches; this keeps the expected one out of the
  // test's output.
  vi.spyOn(console, "error").mockReturnValue();
  const { page, draw, close } = openPage();
  draw(
    <Boundary>
      <Container id="a" />
    </Boundary>,
  );
  expect(page.textContent).toBe("no data");
  close();
  vi.restoreAllMocks();
});

test("what an outer composer adds, the inner ones can use; the parent gives the rest", () => {
  const withLength = adds("withLength", ({ id }: Readonly<{ id: string }>) => ({ length: id.length }));
  const withText = adds("withText", ({ length }: Readonly<{ length: number }>) => ({
    text: `has ${length}`,
  }));
  // `withLength` has to come first: it turns "abc" into the length 3, which `withText` needs for
  // "has 3". `id` is passed on through both to the view.
  const Composed = compose(withLength, withText)(View);
  const { page, draw, close } = openPage();
  draw(<Composed id="abc" />);
  expect(page.textContent).toBe("abc has 3");
  close();
});
