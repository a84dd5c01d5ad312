import type { KeyboardEvent } from "korvessa-vendor/react";

/** Enter and Space are a click, as they are on the browser's own buttons. */
function clickByKey(event: KeyboardEvent<HTMLElement>): void {
  if (event.target !== event.currentTarget || !["Enter", " "].includes(event.key)) return;
  event.preventDefault();
  event.currentTarget.click();
}

/** For elements that act like buttons and cannot be some: spread it onto them, beside their `onClick`. */
export const BUTTON_ROLE = { role: "button", tabIndex: 0, onKeyDown: clickByKey } as const;
