export { createPortal, flushSync, unstable_batchedUpdates, version } from "react-dom";
