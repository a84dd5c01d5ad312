/*
 * Mounts small components in a React root and checks how often they draw and read, and whether
 * they leave their source. Setting the source invalidates the reading's computation, whose rerun
 * stops it and asks for a new drawing; that drawing does the reading. The counts of drawings and
 * reads thus show when a reading is reused.
 */
import { Dependency, flush } from "korvessa-platform/reactivity/computation";
import { useTracker } from "korvessa-platform/reactivity/use-tracker";
import { Fragment, StrictMode, Suspense } from "korvessa-vendor/react";
import { flushSync } from "korvessa-vendor/react-dom";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { beforeEach, expect, test, vi } from "vitest";

/** A source that counts how often it is read and tells whether anybody follows it. */
class Source {
  readonly dependency = new Dependency();
  value = 0;
  reads = 0;

  get(): number {
    this.dependency.depend();
    this.reads++;
    return this.value;
  }

  set(value: number): void {
    this.value = value;
    this.dependency.changed();
    // flush reruns the waiting computations now instead of in a microtask, and flushSync commits
    // the drawings they ask for before set returns.
    flushSync(flush);
  }
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  return () => vi.useRealTimers();
});

function mount(dependenciesOf: (factor: number) => readonly unknown[] | undefined, Mode = Fragment) {
  const source = new Source();
  let drawings = 0;
  const Shown = ({ factor }: Readonly<{ factor: number }>) => {
    drawings++;
    return useTracker(() => source.get() * factor, dependenciesOf(factor));
  };
  const page = document.createElement("div");
  const root = createRoot(page);
  const draw = (factor: number) =>
    flushSync(() =>
      root.render(
        <Mode>
          <Shown factor={factor} />
        </Mode>,
      ),
    );
  const state = () => ({ text: page.textContent, drawings, reads: source.reads });
  return { source, draw, state, leave: () => flushSync(() => root.unmount()) };
}

test("a component is drawn again when what it read has changed, and reads again when its dependencies have", () => {
  const { source, draw, state, leave } = mount((factor) => [factor]);
  draw(2);
  expect(state()).toEqual({ text: "0", drawings: 1, reads: 1 });
  source.set(5);
  expect(state()).toEqual({ text: "10", drawings: 2, reads: 2 });
  // Equal dependencies reuse the reading, so this adds a drawing and no read; factor 3 then forces
  // one: 5 * 3 = 15.
  draw(2);
  expect(state()).toEqual({ text: "10", drawings: 3, reads: 2 });
  draw(3);
  expect(state()).toEqual({ text: "15", drawings: 4, reads: 3 });
  leave();
  expect(source.dependency.hasDependents()).toBe(false);
});

test("without dependencies each drawing reads once, and the last reading is followed", () => {
  const { source, draw, state } = mount(() => undefined);
  draw(2);
  draw(3);
  // The reading for factor 2 was stopped when the one for 3 replaced it, so the change causes one
  // drawing and one read.
  source.set(5);
  expect(state()).toEqual({ text: "15", drawings: 3, reads: 3 });
});

test.each([{ dependencies: undefined }, { dependencies: [] }])(
  "strict mode draws and mounts twice, and leaves nobody behind ($dependencies)",
  async ({ dependencies }) => {
    const { source, draw, state, leave } = mount(() => dependencies, StrictMode);
    draw(2);
    source.set(5);
    await vi.waitFor(() => expect(state().text).toBe("10"));
    source.set(6);
    await vi.waitFor(() => expect(state().text).toBe("12"));
    leave();
    // Readings that were drawn but never followed hold on to the source until their timer of 2000
    // ms stops them.
    vi.runAllTimers();
    expect(source.dependency.hasDependents()).toBe(false);
  },
);

test("what is shown stays while the code arrives that its next value needs", async () => {
  const source = new Source();
  let arrive = (): void => {};
  const code = new Map<string, string>();
  const arrival = new Promise<void>((resolve) => (arrive = resolve));
  const Shown = () =>
    useTracker(() => {
      if (source.get() === 0) return "loading";
      // On a repeated reading useTracker catches this promise and keeps the last value; if it
      // reached Suspense, the page would show "nothing".
      if (code.size === 0) throw arrival;
      return code.get("text");
    }, []);
  const page = document.createElement("div");
  const root = createRoot(page);
  flushSync(() =>
    root.render(
      <Suspense fallback="nothing">
        <Shown />
      </Suspense>,
    ),
  );
  source.set(1);
  expect(page.textContent).toBe("loading");
  // The text must be there before the promise resolves, because resolving triggers the drawing
  // that reads it.
  code.set("text", "here");
  arrive();
  await vi.waitFor(() => expect(page.textContent).toBe("here"));
  flushSync(() => root.unmount());
});
