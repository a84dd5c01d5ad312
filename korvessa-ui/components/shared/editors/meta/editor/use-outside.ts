import { useEffect, useRef } from "korvessa-vendor/react";

/** Tells when somebody presses outside of an element, or Escape within the page. */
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
    const followKey = ({ key }: KeyboardEvent): void => {
      if (key === "Escape") leaveRef.current();
    };
    document.addEventListener("pointerdown", followPress, true);
    document.addEventListener("keydown", followKey, true);
    return () => {
      document.removeEventListener("pointerdown", followPress, true);
      document.removeEventListener("keydown", followKey, true);
    };
  }, [isWatched]);
  return elementRef;
}
