import { useEffect, useEffectEvent, useState } from "korvessa-vendor/react";
import { shallowEqual } from "korvessa-vendor/react-redux";

type Options = Readonly<{
  /** Calls once at the beginning too. */
  leading?: boolean;
}>;

const NONE: readonly unknown[] = [];

/** Calls the latest callback again and again; with null for the delay it pauses. New dependencies begin anew. */
export function useInterval(
  callback: () => void,
  delayMs: number | null,
  dependencies: readonly unknown[] = NONE,
  { leading = false }: Options = {},
): void {
  const run = useEffectEvent(callback);
  const [known, setKnown] = useState(dependencies);
  if (!shallowEqual(known, dependencies)) setKnown(dependencies);
  useEffect(() => {
    if (delayMs === null) return undefined;
    if (leading) run();
    const timer = setInterval(() => run(), delayMs);
    return () => clearInterval(timer);
  }, [delayMs, leading, known]);
}
