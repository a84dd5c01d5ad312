export { createRoot, hydrateRoot } from "react-dom/client";
export type { Root } from "react-dom/client";
