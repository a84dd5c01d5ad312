/*
 * Draws a heading and a line on the connection. The status is read once for the first drawing, and
 * an autorun then copies each change into React's state, which draws the line again.
 */
import { defaultConnection } from "korvessa-platform/client/default";
import { autorun } from "korvessa-platform/reactivity/computation";
import { setting } from "korvessa-platform/settings";
import { useEffect, useState } from "korvessa-vendor/react";

const STATUS_TEXTS = {
  connected: "Connected",
  connecting: "Connecting …",
  failed: "This page is out of date. Please load it again.",
  waiting: "The server cannot be reached. Trying again …",
  offline: "Offline",
} as const;

/** What the page shows before any screen exists: which site this is, and whether the server is there. */
export function PageShell() {
  const [status, setStatus] = useState(() => defaultConnection().status());
  useEffect(() => {
    const computation = autorun(() => setStatus(defaultConnection().status()));
    // Without this the computation would go on setting the state of a component that is gone.
    return () => computation.stop();
  }, []);
  return (
    <main>
      <h1>{setting("public.isAdmin") ? "Korvessa admin" : "Korvessa"}</h1>
      <p role="status">{STATUS_TEXTS[status.status]}</p>
    </main>
  );
}
