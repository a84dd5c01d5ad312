import { createContext } from "korvessa-vendor/react";

/** Whether the client is connected. */
export const OfflineContext = createContext(true);
