import { openPagesToMembers } from "imports/startup/server/steps/open-pages-to-members";
import type { DataStep } from "korvessa-platform/store/steps";

/** All changes that stored data has gone through, in the order of their numbers. A new one goes at the end. */
export const DATA_STEPS: readonly DataStep[] = [openPagesToMembers];
