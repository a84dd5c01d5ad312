import { useEffect, useEffectEvent } from "korvessa-vendor/react";
import type { RefObject } from "korvessa-vendor/react";

/** Calls back when somebody turns from an open element to something else on the page, by pointer or by keyboard. */
export function useLeaving(
  element: RefObject<HTMLElement | null>,
  isOpen: boolean,
  callback: () => void,
): void {
  const leave = useEffectEvent((target: EventTarget | null): void => {
    if (!(target instanceof Node && element.current?.contains(target))) callback();
  });
  useEffect(() => {
    if (!isOpen) return undefined;
    let pressed: EventTarget | null = null;
    const press = ({ target }: Event): void => {
      pressed = target;
    };
    let released: EventTarget | null = null;
    const leaveReleased = (): void => {
      const target = released;
      released = null;
      if (target) leave(target);
    };
    // What is pressed stays under the pointer until it has been clicked: the page moves when the element closes.
    const release = (): void => {
      released = pressed ?? released;
      pressed = null;
      // "Save" may be off only until leaving has changed something: then it is on for this very click.
      if (released instanceof Element && released.closest("button:disabled")) leaveReleased();
      else setTimeout(leaveReleased, 0);
    };
    const focus = ({ target }: Event): void => {
      if (!pressed) leave(target);
    };
    const listeners = {
      ...{ pointerdown: press, pointerup: release, pointercancel: release, focusin: focus },
      // After a finger has gone, the same follows as of a mouse: the focus moves before the click comes.
      ...{ mousedown: press, mouseup: release },
    };
    for (const [name, listener] of Object.entries(listeners)) document.addEventListener(name, listener);
    // A button that saves must find what leaving has changed.
    document.addEventListener("click", leaveReleased, true);
    return () => {
      document.removeEventListener("click", leaveReleased, true);
      for (const [name, listener] of Object.entries(listeners)) document.removeEventListener(name, listener);
    };
  }, [isOpen]);
}
