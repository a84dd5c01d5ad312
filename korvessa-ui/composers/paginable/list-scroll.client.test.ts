import { ElementRefs } from "korvessa-ui/composers/paginable/element-refs";
import { ListScroll } from "korvessa-ui/composers/paginable/list-scroll";
import { expect, test, vi } from "vitest";

test("a reader's place is the first item in view, not the heading that sticks over it", () => {
  const refs = new ElementRefs();
  const put = (type: string, name: string, top: number, position = ""): void => {
    const element = document.createElement("div");
    element.style.position = position;
    vi.spyOn(element, "getBoundingClientRect").mockReturnValue(new DOMRect(0, top, 100, 50));
    document.body.append(element);
    refs.build(type, { name }).current = element;
  };
  const scroll = new ListScroll(refs, false, { onLoader: vi.fn(), onScroll: vi.fn() });
  put("day", "sunday", 0, "sticky");
  put("item", "above", -60);
  put("item", "opening", 10);
  expect(scroll.first(["item", "day"])?.name).toBe("opening");
  put("day", "monday", 5);
  expect(scroll.first(["item", "day"])?.name).toBe("monday");
});
