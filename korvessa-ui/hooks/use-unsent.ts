import { defaultConnection } from "korvessa-platform/client/default";
import { autorun, nonreactive } from "korvessa-platform/reactivity/computation";
import { useEffect, useState } from "korvessa-vendor/react";

const isConnected = (): boolean => defaultConnection().status().connected;

/**
 * Whether what somebody has just done here still waits for the connection, while the page shows it as if it were done.
 * The function notes that they are doing something.
 */
export function useUnsent(): readonly [isUnsent: boolean, note: () => void] {
  const [isUnsent, setIsUnsent] = useState(false);
  useEffect(() => {
    if (!isUnsent) return undefined;
    const waiting = autorun(() => {
      if (isConnected()) setIsUnsent(false);
    });
    return () => waiting.stop();
  }, [isUnsent]);
  return [isUnsent, () => setIsUnsent(!nonreactive(isConnected))];
}
