/*
 * Lets members rate an event's sessions, writes the ratings into a file, or removes them. Without
 * --export and --remove the action starts the rating through begin; with either of them it needs
 * an evaluation that exists already. Both can be given together, and then the file is written
 * before anything is removed. Each path works on the store that the action opens first.
 */
import { openStoredData } from "imports/manage/data";
import { evaluationTable } from "imports/manage/evaluation-table";
import { findEvent } from "imports/manage/find-event";
import { writeNewTable } from "imports/manage/new-table";
import {
  evaluateSessions,
  findEvaluation,
  removeEvaluation,
} from "korvessa-collections/collections/surveys/evaluation";
import type Community from "korvessa-collections/models/communities/community";
import type Survey from "korvessa-collections/models/survey";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { CommandType } from "korvessa-vendor/commander";

type Options = Readonly<{ export?: string; remove?: boolean; forGood?: boolean }>;

function begin({ _id, name }: Community): string {
  const { all, added } = evaluateSessions(_id);
  if (all === 0) return `No session of ${name} has speakers yet. Each can be rated as soon as it has.`;
  // Repeating the command is expected: with five sessions that can be rated, of which two were
  // added now, it says that 3 could be rated before. When all are new, the sentence is left out.
  const before = added < all ? ` ${all - added} of them could be rated before.` : "";
  return `Members can rate ${all} sessions of ${name}, each from its beginning on.${before} Sessions that get their speakers later follow by themselves.`;
}

/**
 * Counts first and then either warns or removes, with the same words for both, so that the
 * operator reads beforehand what --for-good will take away. Answers that are marked as removed are
 * not counted.
 */
function remove({ name }: Community, evaluation: Survey, isForGood: boolean): string {
  const { _id: surveyId, communityId } = evaluation;
  const count = getCollection(COLLECTIONS_NAMES.SURVEYS_ANSWERS)
    .find({ surveyId, communityId, removedAt: null })
    .count();
  const all = `the ratings of ${name}'s sessions, with ${count} ${count === 1 ? "answer" : "answers"}`;
  if (!isForGood)
    return `This would remove ${all}. Only a backup brings them back: keep them with --export, then add --for-good.`;
  removeEvaluation(evaluation);
  return `Removed ${all}.`;
}

export function evaluateEventSessions(program: CommandType): void {
  program
    .command("evaluate-sessions")
    .description("lets members rate each session that has speakers, from its beginning on")
    .argument("<event>", "its slug, domain or id")
    .option("--export <file>", "writes the ratings into a new CSV file, with a line for each session")
    .option(
      "--remove",
      "takes the ratings away from all sessions; without --for-good it only says what would go",
    )
    .option("--for-good", "does it")
    .addHelpText(
      "after",
      `
The speakers and moderators of a session read on its page how it was rated, and what was written,
without names. Other members don't.`,
    )
    .action(async (named: string, { export: file, remove: isRemoval, forGood = false }: Options) => {
      await openStoredData();
      const event = findEvent(named);
      // --for-good by itself ends up here too and changes nothing about it: it has a meaning only
      // beside --remove.
      if (!file && !isRemoval) {
        console.log(begin(event));
        return;
      }
      const evaluation = findEvaluation(event._id);
      if (!evaluation)
        throw new Error(
          `The sessions of ${event.name} cannot be rated yet: without an option this command lets members do so.`,
        );
      if (file) {
        // Of whoever types the command: that of their terminal.
        const language = Intl.DateTimeFormat().resolvedOptions().locale;
        // Awaited before the removal below. If the file cannot be written, the error ends the
        // command and the ratings are still there.
        await writeNewTable(file, evaluationTable(event, evaluation, language));
        console.log(`The ratings are in ${file}`);
      }
      // Without --for-good this only prints the count, also when an export has just been written.
      if (isRemoval) console.log(remove(event, evaluation, forGood));
    });
}
