import { createContext } from "korvessa-vendor/react";

/** Whether the next page is on its way, while the one before it still stays. */
export const NextPageContext = createContext(false);
