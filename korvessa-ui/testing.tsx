import { flush } from "korvessa-platform/reactivity/computation";
import type { ReactNode } from "korvessa-vendor/react";
import { flushSync } from "korvessa-vendor/react-dom";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { Provider } from "korvessa-vendor/react-redux";
import type { ProviderProps } from "korvessa-vendor/react-redux";
import { vi } from "vitest";

/** Carries out what a change has caused: computations first, then the drawing. */
export const settle = (change: () => unknown = () => {}): void =>
  flushSync(() => {
    change();
    flush();
  });

/** Waits until the page, with all that has come for it, is as it should be. */
export const eventually = (look: () => void): Promise<void> =>
  vi.waitFor(
    () => {
      settle();
      look();
    },
    { timeout: 20_000 },
  );

/** Types a text into a field, as its component hears it. */
export function typeInto(field: HTMLTextAreaElement | HTMLInputElement | null, text: string): void {
  const { prototype } = field instanceof HTMLInputElement ? HTMLInputElement : HTMLTextAreaElement;
  Object.getOwnPropertyDescriptor(prototype, "value")?.set?.call(field, text);
  settle(() => field?.dispatchEvent(new Event("input", { bubbles: true })));
}

/** Draws on a test's page, inside the store if one is given. */
export function openPage(store?: ProviderProps["store"]) {
  const page = document.body.appendChild(document.createElement("div"));
  const root = createRoot(page);
  return {
    page,
    draw: (element: ReactNode): void => {
      flushSync(() => root.render(store ? <Provider store={store}>{element}</Provider> : element));
      settle();
    },
    close: (): void => {
      flushSync(() => root.unmount());
      page.remove();
    },
  };
}
