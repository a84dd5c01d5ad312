/*
 * Puts together the command line behind npm run manage. Each listed function receives the same
 * Command and adds its subcommand to it, with arguments, options and action. Nothing is parsed or
 * run here: the caller does that with the Command it gets back.
 */
import { makeBackup, restoreBackup } from "imports/manage/backups";
import { connect } from "imports/manage/connect";
import { createEvent } from "imports/manage/create-event";
import { evaluateEventSessions } from "imports/manage/evaluate-sessions";
import { exportEventPeople } from "imports/manage/export-people";
import { feeds } from "imports/manage/feeds";
import { floorPlan } from "imports/manage/floor-plan";
import { importData } from "imports/manage/import/import";
import { invite } from "imports/manage/invite";
import { listEvents } from "imports/manage/list-events";
import { moveToPostgres } from "imports/manage/move-store";
import { phoneApp } from "imports/manage/phone-app";
import { arrangeMeetings, meetingTimes } from "imports/manage/private-meetings";
import { removeEvent } from "imports/manage/remove-event";
import { supervisor } from "imports/manage/supervisor";
import { sync } from "imports/manage/sync";
import { updateEvent } from "imports/manage/update-event";
import { Command, type CommandType } from "korvessa-vendor/commander";

/** Each adds a subcommand, in the order in which the help lists them. */
const COMMANDS: readonly ((program: CommandType) => void)[] = [
  createEvent,
  updateEvent,
  removeEvent,
  listEvents,
  connect,
  importData,
  floorPlan,
  invite,
  feeds,
  sync,
  meetingTimes,
  arrangeMeetings,
  evaluateEventSessions,
  exportEventPeople,
  phoneApp,
  supervisor,
  makeBackup,
  restoreBackup,
  moveToPostgres,
];

/**
 * Builds a new Command at each call, so that options parsed in one run cannot reach the next when
 * several commands run in one process, as in tests.
 */
export function program(): CommandType {
  // The help prints this name before each subcommand. The "--" belongs to it, since npm would
  // otherwise take the options for its own.
  const all = new Command("npm run manage --")
    .description("Makes events, fills them and takes their data out, also while the servers run.")
    .showHelpAfterError("(add --help for what there is)");
  // A command that is imported but not in the list stays unknown to the command line.
  for (const add of COMMANDS) add(all);
  return all;
}
