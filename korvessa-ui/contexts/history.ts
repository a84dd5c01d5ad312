/*
 * Carries the router's history to components, which get undefined without a provider.
 */
import type { SynchronisedHistory } from "korvessa-ui/router/history";
import { createContext } from "korvessa-vendor/react";

export const HistoryContext = createContext<SynchronisedHistory | undefined>(undefined);
