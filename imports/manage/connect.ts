/*
 * Connects an event to an outside system, or prints that system's events as JSON. The names it
 * accepts are gathered once, at loading, from the sign-in services and from the feeds that can
 * fetch events. The action checks the system's name, reads the settings file, opens the store and
 * finds the event, in this order. Then --events leads to listEvents; otherwise beginConnection
 * gives the address at which somebody signs in.
 */
import { openStoredData } from "imports/manage/data";
import { findEvent } from "imports/manage/find-event";
import { readJson } from "imports/manage/read-json";
import { getIntegrationByKey } from "korvessa-importer/constants/feed-data-source";
import {
  getSalesforceEvents,
  updateSalesforceEvents,
} from "korvessa-importer/server/adapters/salesforce/salesforce-events";
import { beginConnection } from "korvessa-importer/server/connect/connect";
import { CONNECT_SERVICES } from "korvessa-importer/server/connect/services";
import type Community from "korvessa-collections/models/communities/community";
import type { Fields } from "korvessa-platform/ejson";
import { ALL_FEED_DATA_SOURCES } from "korvessa-utilities/constants/data-feeds";
import { type CommandType, InvalidArgumentError, Option } from "korvessa-vendor/commander";

/** Salesforce's own list is that of the customer to whom the event is connected. */
const SALESFORCE = "salesforce";

/**
 * Keys that begin with "salesforce" are left out, because listEvents answers for Salesforce by a
 * branch of its own and not through an eventFetcher.
 */
const LISTING = ALL_FEED_DATA_SOURCES.filter(
  (key) => getIntegrationByKey(key)?.eventFetcher && !key.startsWith(SALESFORCE),
);
/**
 * A system can have both a sign-in and a fetcher; the Set keeps it from appearing twice in the
 * help and in the error.
 */
const SYSTEMS = [...new Set([...Object.keys(CONNECT_SERVICES), ...LISTING])];

async function listEvents(
  system: string,
  community: Community,
  dataFeedSettings: Readonly<Fields>,
): Promise<unknown> {
  if (system === SALESFORCE) {
    // Awaited first, so that the list read next already has the result of this update.
    await updateSalesforceEvents({ _id: community._id });
    return getSalesforceEvents(community);
  }
  const read = getIntegrationByKey(system)?.eventFetcher;
  if (!read) throw new Error(`${system} lists no events`);
  return read({ community, dataFeedSettings });
}

/**
 * Commander calls this for each --option with what was gathered so far, beginning with {}. Only
 * the first "=" divides: "a=b=c" gives a the value "b=c", and "a=" an empty one, while "a" or "=b"
 * is refused. Of a name given twice the last value stays.
 */
function addOption(given: string, others: Readonly<Record<string, string>>): Record<string, string> {
  const [name = "", ...value] = given.split("=");
  if (!name || value.length === 0)
    throw new InvalidArgumentError("Write it as in --option connector=salesforce-torvik.");
  return { ...others, [name]: value.join("=") };
}

type Options = Readonly<{
  events?: boolean;
  test?: boolean;
  option: Readonly<Record<string, string>>;
  with?: string;
}>;

const described = Object.entries(CONNECT_SERVICES).flatMap(([service, { needs = {} }]) =>
  Object.entries(needs).map(([name, says]) => `  ${service}: --option ${name}=… says ${says}`),
);

export function connect(program: CommandType): void {
  program
    .command("connect")
    .description(
      "connects an event to an outside system at which somebody has to sign in, or lists its events",
    )
    .argument("<event>", "its slug, domain or id")
    .argument("<system>", SYSTEMS.join(", "))
    .option("--events", "lists the outside system's events, among which an import chooses")
    .option("--option <name=value>", "what the sign-in needs", addOption, {})
    .addOption(new Option("--test", "signs in at the system's test environment"))
    .option("--with <file>", "for --events: a JSON file with the settings of the connection")
    .addHelpText("after", `\n${described.join("\n")}`)
    .action(async (named: string, system: string, options: Options) => {
      if (!SYSTEMS.includes(system)) throw new Error(`"${system}" is none of ${SYSTEMS.join(", ")}`);
      const settings = options.with === undefined ? {} : readJson(options.with);
      await openStoredData();
      const event = findEvent(named);
      if (options.events) {
        console.log(JSON.stringify(await listEvents(system, event, settings), null, 2));
        return;
      }
      // isTest comes last, so that an --option of that name cannot replace what --test says.
      const address = beginConnection(system, event, { ...options.option, isTest: options.test === true });
      console.log(`Sign in here within the next hour, while the admin site runs:\n  ${address}`);
    });
}
