import { createContext } from "korvessa-vendor/react";

/** Tells a group whether it lies in a tab, where it takes all the room. */
export const TabsContext = createContext({ isWithinTabsWidget: false });
