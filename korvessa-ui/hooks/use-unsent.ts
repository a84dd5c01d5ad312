import { defaultConnection } from "korvessa-platform/client/default";
import { autorun, nonreactive } from "korvessa-platform/reactivity/computation";
import { queuedCalls } from "korvessa-utilities/lib/offline/database/queued-calls";
import { useEffect, useState } from "korvessa-vendor/react";

const isConnected = (): boolean => defaultConnection().status().connected;

/**
 * Whether what somebody has done here still waits for the connection, while the page shows it as if it were done. The
 * function notes that they are doing something. Of what was done before the page was loaded the device knows: it is asked
 * for calls that name the given id.
 */
export function useUnsent(id: string | undefined): readonly [isUnsent: boolean, note: () => void] {
  const [isUnsent, setIsUnsent] = useState(false);
  useEffect(() => {
    if (!id || nonreactive(isConnected)) return;
    void queuedCalls().then((calls) => {
      if (calls.some(({ terms }) => terms.includes(`"${id}"`))) setIsUnsent(!nonreactive(isConnected));
    });
  }, [id]);
  useEffect(() => {
    if (!isUnsent) return undefined;
    const waiting = autorun(() => {
      if (isConnected()) setIsUnsent(false);
    });
    return () => waiting.stop();
  }, [isUnsent]);
  return [isUnsent, () => setIsUnsent(!nonreactive(isConnected))];
}
