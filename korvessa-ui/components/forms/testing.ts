import { settle } from "korvessa-ui/testing";

type Control = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement;

/** The controls of a form in a test's page, by what a person does with them. */
export function controlsOf(page: HTMLElement) {
  const find = (selector: string): Control => {
    const found = page.querySelector<Control>(selector);
    if (!found) throw new Error(`There is no ${selector} in ${page.innerHTML}`);
    return found;
  };
  return {
    find,
    /** Puts a text in the place of the one that stands there. */
    write: (selector: string, text: string): void => {
      const element = find(selector);
      // The page's own way to set a value goes past what the framework remembers of it.
      const prototype: unknown = Object.getPrototypeOf(element);
      Object.getOwnPropertyDescriptor(prototype, "value")?.set?.call(element, text);
      const kind = element instanceof HTMLSelectElement ? "change" : "input";
      settle(() => element.dispatchEvent(new Event(kind, { bubbles: true })));
    },
    click: (selector: string): void => settle(() => find(selector).click()),
    leave: (selector: string): void =>
      settle(() => find(selector).dispatchEvent(new FocusEvent("focusout", { bubbles: true }))),
  };
}
