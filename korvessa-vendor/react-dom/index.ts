export { createPortal, flushSync, unstable_batchedUpdates, version } from "react-dom";
export { createRoot, hydrateRoot } from "react-dom/client";
export type { Root } from "react-dom/client";
