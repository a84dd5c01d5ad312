/*
 * Checks how the facades behave on the browser's side: server libraries come empty, `usePrevious`
 * remembers a render, and composers pass properties along. The component tests draw into an
 * element of their own through `rendered`, whose `show` and `click` flush React synchronously, so
 * that the text can be compared straight afterwards.
 */
import { expect, test } from "vitest";
import { Database as library, Database } from "korvessa-vendor/libsql";
import { Client } from "korvessa-vendor/elasticsearch";
import { flushSync } from "korvessa-vendor/react-dom";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { usePrevious } from "korvessa-vendor/react";
import {
  compose,
  defaultProps,
  toRenderProps,
  withHandlers,
  withProps,
  withPropsOnChange,
  withState,
} from "korvessa-vendor/composers";
import type { ReactNode } from "korvessa-vendor/react";

function rendered() {
  const element = document.createElement("div");
  const root = createRoot(element);
  return {
    show: (content: ReactNode) => {
      // Without the flush the render could still be pending, and the next line would read the old
      // text.
      flushSync(() => root.render(content));
      return element.textContent;
    },
    click: () => flushSync(() => element.querySelector("button")?.click()),
    text: () => element.textContent,
  };
}

test("a library of the server is an empty object in the browser, its members are absent", () => {
  expect(Object.keys(library)).toEqual([]);
  expect(Database).toBe(library);
  expect(Client).toBeUndefined();
});

test("usePrevious tells the value of the last render, also when it is the same", () => {
  const Shown = ({ value }: { value: number }) => `${usePrevious(value)} ${value}`;
  const { show } = rendered();
  // One root serves all four renders, so the component stays mounted and keeps its memory. The
  // second 2 gives "2 2", because the render before it also had 2.
  expect([1, 2, 2, 3].map((value) => show(<Shown value={value} />))).toEqual([
    "undefined 1",
    "1 2",
    "2 2",
    "2 3",
  ]);
});

test("composers hand properties from the first to the last, and to the component", () => {
  const made: number[] = [];
  type Outer = { size: number; label?: string | undefined };
  const View = ({
    size,
    label,
    double,
    grow,
    count,
  }: Outer & { double: number; grow: () => void; count: number }) => (
    <button type="button" onClick={grow}>{`${label} ${size} ${double} ${count}`}</button>
  );
  const Screen = compose<Parameters<typeof View>[0], Outer>(
    defaultProps({ label: "none" }),
    withPropsOnChange(["size"], ({ size }: Outer) => {
      // Notes each time the derived value is made, for the last expectation of this test.
      made.push(size);
      return { double: size * 2 };
    }),
    withState("count", "setCount", ({ size }: Outer) => size),
    withHandlers({
      grow:
        ({ setCount, size }: Outer & { setCount: (next: (count: number) => number) => void }) =>
        () =>
          setCount((count) => count + size),
    }),
  )(View);

  const { show, click, text } = rendered();
  expect(show(<Screen size={1} />)).toBe("none 1 2 1");
  // The double follows the new size, 5 * 2 = 10, but the count stays 1: its initial value was
  // taken from the first properties.
  expect(show(<Screen size={5} label="a" />)).toBe("a 5 10 1");
  click();
  // The handler works with the current size, so the count becomes 1 + 5 = 6.
  expect(text()).toBe("a 5 10 6");
  // The click rendered once more with the size unchanged, and that made no third entry.
  expect(made).toEqual([1, 5]);
});

test("a composer can be used as a component", () => {
  type Render = { children: (given: { name: string }) => ReactNode };
  const WithName = toRenderProps<{ name: string }, object>(
    withProps<{ name: string }, Render>({ name: "Ada" }),
  );
  expect(rendered().show(<WithName>{({ name }) => `Hello ${name}`}</WithName>)).toBe("Hello Ada");
});
