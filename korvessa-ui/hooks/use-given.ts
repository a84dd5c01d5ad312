import { isEqual } from "korvessa-vendor/lodash";
import { useCallback, useState } from "korvessa-vendor/react";

/**
 * A component's own copy of what its parent keeps: changed here it is seen at once, and what the parent says anew counts
 * more. A parent that only draws again, with equal values, leaves the copy as it is.
 */
export function useGiven<Value>(given: Value): readonly [Value, (value: Value) => void] {
  const [seen, setSeen] = useState({ given });
  const [own, setOwn] = useState({ value: given });
  const change = useCallback((value: Value) => setOwn({ value }), []);
  if (isEqual(seen.given, given)) return [own.value, change];
  setSeen({ given });
  setOwn({ value: given });
  return [given, change];
}
