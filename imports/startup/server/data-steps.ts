import { countLabels } from "imports/startup/server/steps/count-labels";
import { oneProfileEach } from "imports/startup/server/steps/one-profile-each";
import { openPagesToMembers } from "imports/startup/server/steps/open-pages-to-members";
import type { DataStep } from "korvessa-platform/store/steps";

/** All changes that stored data has gone through, in the order of their numbers. A new one goes at the end. */
export const DATA_STEPS: readonly DataStep[] = [openPagesToMembers, oneProfileEach, countLabels];
