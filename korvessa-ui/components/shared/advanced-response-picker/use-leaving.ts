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
    // What is pressed stays under the pointer until it has been clicked: the page moves when the element closes.
    const release = (): void => {
      const target = pressed;
      pressed = null;
      if (target) setTimeout(() => leave(target), 0);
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
    return () => {
      for (const [name, listener] of Object.entries(listeners)) document.removeEventListener(name, listener);
    };
  }, [isOpen]);
}
