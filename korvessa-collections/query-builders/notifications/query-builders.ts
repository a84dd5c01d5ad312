/*
 * Gathers the notification queries in one object, keyed by name.
 */
import { bySearch } from "./by-search";

export const queryBuilders = { bySearch };
