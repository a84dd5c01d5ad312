import { useEffect, useRef } from "korvessa-vendor/react";

/**
 * Tells when somebody presses outside of an element, or Escape within the page. What lies over the element
 * hears of the key before it, what lies around it no more. The focus returns to the element's first button.
 */
export function useOutside<Around extends HTMLElement>(isWatched: boolean, onLeave: () => void) {
  const elementRef = useRef<Around>(null);
  const leaveRef = useRef(onLeave);
  useEffect(() => {
    leaveRef.current = onLeave;
  });
  useEffect(() => {
    if (!isWatched) return undefined;
    const followPress = ({ target }: PointerEvent): void => {
      if (target instanceof Node && !elementRef.current?.contains(target)) leaveRef.current();
    };
    const followKey = (event: KeyboardEvent): void => {
      if (event.key !== "Escape") return;
      event.stopPropagation();
      leaveRef.current();
      elementRef.current?.querySelector("button")?.focus();
    };
    document.addEventListener("pointerdown", followPress, true);
    document.addEventListener("keydown", followKey);
    return () => {
      document.removeEventListener("pointerdown", followPress, true);
      document.removeEventListener("keydown", followKey);
    };
  }, [isWatched]);
  return elementRef;
}
