import { useCallback, useEffect, useRef } from "korvessa-vendor/react";

/**
 * Tells whether the component is still drawn. Whoever has gone elsewhere while an answer was on its way is not to be
 * led away from there by it.
 */
export function useIsHere(): () => boolean {
  const isHereRef = useRef(false);
  useEffect(() => {
    isHereRef.current = true;
    return () => {
      isHereRef.current = false;
    };
  }, []);
  return useCallback(() => isHereRef.current, []);
}
