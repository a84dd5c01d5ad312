import { useEffect, useRef, useState } from "korvessa-vendor/react";

/**
 * Stays true until whoever ends it has let go of the mouse. An editor that shrinks while the button is down moves what
 * stands below it away from the pointer, and the click is lost. (A touch sends the same two events.)
 */
export function useUntilRelease(isOn: boolean): boolean {
  const [isPressed, setIsPressed] = useState(false);
  const [wasOn, setWasOn] = useState(isOn);
  const timerRef = useRef<ReturnType<typeof setTimeout>>(undefined);
  if (isOn && !wasOn) setWasOn(true);
  if (!isOn && wasOn && !isPressed) setWasOn(false);
  useEffect(() => {
    if (!wasOn) return undefined;
    const press = (): void => setIsPressed(true);
    // The click follows the release at once.
    const release = (): void => {
      timerRef.current = setTimeout(() => setIsPressed(false));
    };
    addEventListener("mousedown", press, true);
    addEventListener("mouseup", release, true);
    return () => {
      removeEventListener("mousedown", press, true);
      removeEventListener("mouseup", release, true);
      clearTimeout(timerRef.current);
      setIsPressed(false);
    };
  }, [wasOn]);
  return isOn || wasOn;
}
