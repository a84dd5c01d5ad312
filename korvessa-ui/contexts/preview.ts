import { createContext } from "korvessa-vendor/react";

/** Whether a view is drawn in the preview of the page editor. */
export const PreviewContext = createContext(false);
