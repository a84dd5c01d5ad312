import { countLabels } from "imports/startup/server/migrations/count-labels";
import { findConversationsByRecipients } from "imports/startup/server/migrations/find-conversations-by-recipients";
import { findSessionsByFields } from "imports/startup/server/migrations/find-sessions-by-fields";
import { oneProfileEach } from "imports/startup/server/migrations/one-profile-each";
import { openPagesToMembers } from "imports/startup/server/migrations/open-pages-to-members";
import type { Migration } from "korvessa-platform/store/migrations";

/** All changes that stored data has gone through, in the order of their numbers. A new one goes at the end. */
export const MIGRATIONS: readonly Migration[] = [
  openPagesToMembers,
  oneProfileEach,
  countLabels,
  findSessionsByFields,
  findConversationsByRecipients,
];
