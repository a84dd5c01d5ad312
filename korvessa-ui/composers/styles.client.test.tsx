/*
 * Checks what views receive from the styling and measuring composers and from the viewport hook:
 * class names, generated sheets, element heights and window sizes. Each test opens a page, draws
 * into it, compares and closes it. Window size and prototype spies are shared by all tests, so
 * spies are restored afterwards and the viewport cases set their own starting size.
 */
import { withJssStyles } from "korvessa-ui/composers/with-jss-styles";
import { withStyleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { SizesContextProvider } from "korvessa-ui/contexts/sizes";
import { withSizes } from "korvessa-ui/composers/with-sizes";
import type { Sizes } from "korvessa-ui/contexts/sizes";
import { useViewport } from "korvessa-ui/hooks/use-viewport";
import type { ViewportOptions } from "korvessa-ui/hooks/use-viewport";
import { openPage, settle } from "korvessa-ui/testing";
import { afterEach, expect, test, vi } from "vitest";

// Without this, the fake `getBoundingClientRect` on the prototype would stay in force for the
// tests that follow.
afterEach(() => vi.restoreAllMocks());

type Named = Readonly<{ styleName: StyleName }>;

test("the outermost part carries the classes of its widget and page, and goes by the sheet where there is one", () => {
  // Collects the function given at each render; the destructuring below counts on one render per
  // draw.
  const seen: StyleName[] = [];
  const View = styleNames()(({ styleName }: Named) => void seen.push(styleName));
  const { draw, close } = openPage();
  const layout = { widgetConfig: { widgetType: "PageLayout" }, page: { name: "Travel" } };
  const css = vi.fn(() => ({ className: "c" }));
  draw(<View {...layout} />);
  draw(<View {...layout} css={css} />);
  draw(<View {...layout} css={css} />);
  const [plain, styled, again] = seen;
  // The page's classes come first, then the widget's, then the caller's; `{ b: false }` adds
  // nothing.
  expect(plain?.("section", "a", { b: false })).toEqual({
    className: "page-custom-travel group-page-layout group-layout a",
  });
  expect(plain?.("title", "a")).toEqual({ className: "a" });
  // Each render builds the section's classes anew, but they are compared as one joined string, so
  // an unchanged `css` and place keep the memoised function.
  expect(again).toBe(styled);
  expect(styled?.("section", "a")).toEqual({ className: "c" });
  // The page's and the widget's classes arrive as separate entries, while the widget's own two
  // stay together in one string.
  expect(css).toHaveBeenCalledExactlyOnceWith("section", [
    "page-custom-travel",
    "group-page-layout group-layout",
    "a",
  ]);
  // Without a part the sheet is not asked, even though `css` is given; the nested array is
  // flattened.
  expect(styled?.(null, ["a", "b"])).toEqual({ className: "a b" });
  close();
});

test("a component has one sheet, or one for each kind of properties", () => {
  const Fixed = withJssStyles({ name: "fixed", styles: { a: { top: 1 }, b: { top: 2 } }, pickOnly: ["a"] })(
    ({ styleName }: Named) => <i {...styleName("a")} />,
  );
  const Coloured = withJssStyles<Readonly<{ color: string }>>({
    name: "coloured",
    styles: ({ color }) => ({ a: { color } }),
  })(({ styleName }: Named) => <b {...styleName("a")} />);
  const Plain = withStyleNameDefault(({ styleName }: Named) => <u {...styleName("a", "b")} />);
  const { page, draw, close } = openPage();
  draw(
    <>
      <Fixed />
      <Fixed />
      <Coloured color="rgb(1, 2, 3)" />
      <Coloured color="rgb(1, 2, 3)" />
      <Coloured color="rgb(4, 5, 6)" />
      <Plain />
    </>,
  );
  // The pattern is anchored at both ends, so a rule for `b`, which `pickOnly` leaves out, or a
  // second copy for the second `Fixed` would fail it. Only the number in the class is left open.
  expect(document.getElementById("s-fixed")?.textContent).toMatch(/^\.c-a-\d+\{top:1px;\}$/);
  // Three elements but two different colours: equal properties share a sheet.
  expect(document.head.querySelectorAll("style[data-scope=coloured]")).toHaveLength(2);
  expect(Array.from(page.querySelectorAll("b"), (element) => getComputedStyle(element).color)).toEqual([
    "rgb(1, 2, 3)",
    "rgb(1, 2, 3)",
    "rgb(4, 5, 6)",
  ]);
  expect(page.querySelector("u")?.className).toBe("a b");
  expect(() => withJssStyles({ name: "" })(() => null)).toThrow(
    '"withJssStyles" requires name to be passed.',
  );
  close();
});

test("elements that register themselves are measured, and again when the window changes", async () => {
  // The fake reads this variable at each call, so assigning it later changes the next measurement.
  let height = 50;
  vi.spyOn(Element.prototype, "getBoundingClientRect").mockImplementation(
    () => new DOMRect(0, 0, 300, height),
  );
  const Header = withSizes(({ getSizeRefById, getHeightSizeById }: Sizes) => (
    <header ref={getSizeRefById("header")}>
      {getHeightSizeById("header")} {getHeightSizeById("other")}
    </header>
  ));
  const { page, draw, close } = openPage();
  draw(
    <SizesContextProvider>
      <Header />
    </SizesContextProvider>,
  );
  // The first draw comes before any measurement has reached the view, so both heights are 0.
  // "other" never registers an element and stays 0 throughout.
  expect(page.textContent).toBe("0 0");
  await vi.waitFor(() => expect(page.textContent).toBe("50 0"));
  height = 80;
  // Changing `height` alone tells the view nothing; the event is what leads to a new measurement.
  settle(() => window.dispatchEvent(new Event("resize")));
  await vi.waitFor(() => expect(page.textContent).toBe("80 0"));
  close();
});

// From 1024 by 768 the steps change the width, then the height, then both. With `onlyHeight` the
// first step is ignored and "1024 768" stays, but the second brings both current values, "500
// 300". With `onlyWidth` the second step is ignored instead. Both options together give the same
// results here as `onlyHeight`.
test.each<[ViewportOptions, readonly string[]]>([
  [{}, ["500 768", "500 300", "600 200"]],
  [{ onlyHeight: true }, ["1024 768", "500 300", "600 200"]],
  [{ onlyWidth: true }, ["500 768", "500 768", "600 200"]],
  [{ onlyWidth: true, onlyHeight: true }, ["1024 768", "500 300", "600 200"]],
])("with %o only these changes of the window count", (options, expected) => {
  const resize = (width: number, height: number) =>
    settle(() => {
      Object.assign(window, { innerWidth: width, innerHeight: height });
      window.dispatchEvent(new Event("resize"));
    });
  // Done before the view is drawn, so that its first reading does not depend on what an earlier
  // case left behind.
  resize(1024, 768);
  const View = () => Object.values(useViewport(options)).join(" ");
  const { page, draw, close } = openPage();
  draw(<View />);
  const seen = [
    [500, 768],
    [500, 300],
    [600, 200],
  ].map(([width = 0, height = 0]) => {
    resize(width, height);
    return page.textContent;
  });
  expect(seen).toEqual(expected);
  close();
});
