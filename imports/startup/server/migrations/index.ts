import { countLabels } from "imports/startup/server/migrations/count-labels";
import { countOwnMessages } from "imports/startup/server/migrations/count-own-messages";
import { doubtOldPasswords } from "imports/startup/server/migrations/doubt-old-passwords";
import { findConversationsByRecipients } from "imports/startup/server/migrations/find-conversations-by-recipients";
import { findSessionsByFields } from "imports/startup/server/migrations/find-sessions-by-fields";
import { findTextsInAnyAccents } from "imports/startup/server/migrations/find-texts-in-any-accents";
import { forgetGoneBooths } from "imports/startup/server/migrations/forget-gone-booths";
import { forgetHosts } from "imports/startup/server/migrations/forget-hosts";
import { forgetPhotos } from "imports/startup/server/migrations/forget-photos";
import { forgetWhoHasLeft } from "imports/startup/server/migrations/forget-who-has-left";
import { hidePhoneNumbers } from "imports/startup/server/migrations/hide-phone-numbers";
import { leadToMyAgenda } from "imports/startup/server/migrations/lead-to-my-agenda";
import { noteImportedRows } from "imports/startup/server/migrations/note-imported-rows";
import { oneProfileEach } from "imports/startup/server/migrations/one-profile-each";
import { openDiscussions } from "imports/startup/server/migrations/open-discussions";
import { openPagesToMembers } from "imports/startup/server/migrations/open-pages-to-members";
import { openSpeakersPages } from "imports/startup/server/migrations/open-speakers-pages";
import { regainLeads } from "imports/startup/server/migrations/regain-leads";
import { digestImports, rememberImports } from "imports/startup/server/migrations/remember-imports";
import { rememberTemplates } from "imports/startup/server/migrations/remember-templates";
import { removeLostPolls } from "imports/startup/server/migrations/remove-lost-polls";
import { seatWhoWaits } from "imports/startup/server/migrations/seat-who-waits";
import type { Migration } from "korvessa-platform/store/migrations";

/** All changes that stored data has gone through, in the order of their numbers. A new one goes at the end. */
export const MIGRATIONS: readonly Migration[] = [
  openPagesToMembers,
  oneProfileEach,
  countLabels,
  findSessionsByFields,
  findConversationsByRecipients,
  forgetHosts,
  findTextsInAnyAccents,
  digestImports,
  seatWhoWaits,
  rememberTemplates,
  leadToMyAgenda,
  openDiscussions,
  doubtOldPasswords,
  regainLeads,
  rememberImports,
  countOwnMessages,
  forgetWhoHasLeft,
  forgetGoneBooths,
  removeLostPolls,
  noteImportedRows,
  hidePhoneNumbers,
  openSpeakersPages,
  forgetPhotos,
];
