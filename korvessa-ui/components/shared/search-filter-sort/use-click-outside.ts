import { useEffect } from "korvessa-vendor/react";
import type { RefObject } from "korvessa-vendor/react";

/** Calls back when somebody presses outside of an element, as long as that matters. */
export function useClickOutside(
  element: RefObject<HTMLElement | null>,
  isActive: boolean,
  callback: () => void,
): void {
  useEffect(() => {
    if (!isActive) return undefined;
    const press = ({ target }: Event): void => {
      if (target instanceof Node && !element.current?.contains(target)) callback();
    };
    document.addEventListener("pointerdown", press);
    return () => document.removeEventListener("pointerdown", press);
  }, [element, isActive, callback]);
}
