import type * as Vite from "vite";

/** Loads the bundler when something is to be built: an installation that only runs the built server has none. */
export const loadVite = (): Promise<typeof Vite> => import("vite");
