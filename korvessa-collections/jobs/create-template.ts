import { getCollection } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { othersTurn } from "korvessa-platform/turns";
import { changeTheme } from "korvessa-collections/templates/defaults/change-theme";
import { createPages } from "korvessa-collections/templates/defaults/create-pages";
import { Id, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { valuesOf } from "korvessa-utilities/constants/table";
import { THEMES } from "korvessa-utilities/constants/themes";

const theme = { type: String, optional: true, allowedValues: valuesOf(THEMES) } as const;

const wanted = schema({
  accountId: Id,
  communityId: Id,
  /** Given for a new community: whether it has the pages of another event. */
  hasClonedContent: { type: Boolean, optional: true },
  /** Given for one whose theme has changed. */
  theme,
  prevTheme: theme,
});

/** Gives a new community its pages, or brings those of another one to its new theme. */
async function createTemplate(job: Job): Promise<void> {
  const { communityId, hasClonedContent, theme, prevTheme } = wanted.parse(job.data);
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  if (!community) return;
  if (hasClonedContent !== undefined) return createPages(community, { hasClonedContent, signal: job.signal });
  if (!theme || !prevTheme) return;
  // Somebody wants the community as its theme has it: it gets the pages that it lacks.
  if (theme === prevTheme) return createPages(community, { hasClonedContent: true, signal: job.signal });
  for (const page of getCollection(COLLECTIONS_NAMES.PAGES).find({ communityId }).fetch()) {
    job.signal.throwIfAborted();
    changeTheme(page, prevTheme, theme);
    await othersTurn();
  }
}

handleJobs(JOB_TYPES.CREATE_TEMPLATE, createTemplate);
