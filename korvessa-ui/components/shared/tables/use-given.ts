import { isEqual } from "korvessa-vendor/lodash";
import { useState } from "korvessa-vendor/react";

/**
 * A list's own copy of what its parent keeps: changed here it is seen at once, and what the parent says anew counts
 * more. A parent that only draws again, with equal values, leaves the copy as it is.
 */
export function useGiven<Value>(given: Value): readonly [Value, (value: Value) => void] {
  const [seen, setSeen] = useState({ given });
  const [own, setOwn] = useState({ value: given });
  if (!isEqual(seen.given, given)) {
    setSeen({ given });
    setOwn({ value: given });
    return [given, (value) => setOwn({ value })];
  }
  return [own.value, (value) => setOwn({ value })];
}
