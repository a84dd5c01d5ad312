/*
 * Changes a stored event from the command line. The JSON file and the options are merged into one
 * set of fields, checked against the event, and stored together; words, look and people follow in
 * steps of their own, so a failure there comes when the fields are already stored. The event that
 * was found first serves as the former state to the end, and whatever needs the new state looks
 * the event up again by its id.
 */
import { warnOfShortCode } from "imports/manage/access-code";
import {
  appoint,
  describeAdministrator,
  describeAdministrators,
  describeElsewhere,
  describeRest,
  describeStaff,
  dismiss,
  findMembers,
  readAddress,
  requireAdministrator,
} from "imports/manage/administrators";
import { type Appearance, changeAppearance, followEvent, requireAppearance } from "imports/manage/appearance";
import { openStoredData } from "imports/manage/data";
import { describeMove, localDates, moveAlong } from "imports/manage/event-dates";
import { readFreeDomain } from "imports/manage/event-domain";
import { findEvent } from "imports/manage/find-event";
import { showPlansToVisitors } from "imports/manage/floor-plan";
import { readJson } from "imports/manage/read-json";
import { changeWords, readWords } from "imports/manage/words";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Fields } from "korvessa-platform/ejson";
import { ValidationError } from "korvessa-platform/errors";
import { requireFreeSlug } from "korvessa-collections/collections/communities/slugs";
import type Community from "korvessa-collections/models/communities/community";
import communitySchema from "korvessa-schema/models/communities/community";
import { getCommunityDomain } from "korvessa-utilities/common/domain";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ALL_COMMUNITY_FEATURES_VALUES } from "korvessa-utilities/constants/community-features";
import { PERMISSIONS_MODES } from "korvessa-utilities/constants/permission-modes";
import { THEMES } from "korvessa-utilities/constants/themes";
import { valuesOf } from "korvessa-utilities/constants/table";
import { type CommandType, InvalidArgumentError, Option } from "korvessa-vendor/commander";
import { uniq, without } from "korvessa-vendor/lodash";

/** What the file says to do with an event: a field that is null there goes. */
export function toModifier(given: Fields): Readonly<{ $set: Fields; $unset: Fields }> {
  // Only null counts as a removal; false, 0 and an empty text go into $set. Thus { name: "Fair",
  // domain: null } becomes $set { name: "Fair" } and $unset { domain: "" }.
  const entries = Object.entries(given);
  return {
    $set: Object.fromEntries(entries.filter(([, value]) => value !== null)),
    $unset: Object.fromEntries(entries.filter(([, value]) => value === null).map(([name]) => [name, ""])),
  };
}

/** What every event has. */
const NEEDED = ["name", "slug", "startsAt", "endsAt", "timeZone"] as const;

function requireNeeded(given: Fields): void {
  // A field that was not given passes, because the event keeps the one it has. Null, or a text of
  // nothing but blanks, is refused.
  for (const name of NEEDED) {
    const value = name in given ? given[name] : undefined;
    if (value === null || (typeof value === "string" && !value.trim()))
      throw new Error(`An event cannot be without "${name}"`);
  }
}

/** An event without a domain of its own is found by its slug, below this server's host. */
function domainAfter({ domain }: Fields, event: Community): string | null {
  // Null skips the check of the domain and stays null, which toModifier turns into a removal. The
  // domain that already follows from the event's slug becomes null as well, so it is not stored as
  // one of its own.
  const free = domain === null ? null : readFreeDomain(domain, event);
  return free === getCommunityDomain(event.slug ?? "") ? null : free;
}

/** Sets fields of an event. Everything is checked before the first of them is stored. */
function changeEvent(event: Community, given: Fields, { forceTheme = false } = {}): void {
  // A true hasLaunched is kept out of the modifier, because communities.launch deals with it
  // below. False or null stays an ordinary field.
  const { hasLaunched, ...fields } = given;
  const { $set, $unset } = toModifier(hasLaunched === true ? fields : given);
  // With filter: false, names that the schema does not know stay in the modifier, so that the
  // check sees them instead of their being dropped in silence.
  const modifier = communitySchema.clean({ $set }, { isModifier: true, filter: false });
  const errors = communitySchema.errors(modifier, { modifier: true });
  if (errors.length > 0) throw new ValidationError(errors);
  if ("slug" in given) requireFreeSlug(given["slug"], event._id);

  const communities = getCollection(COLLECTIONS_NAMES.COMMUNITIES);
  atomic(() => {
    // An operator without fields is left out, so that a bare --launch makes an empty change and
    // skips the update.
    const change = {
      ...(Object.keys($set).length > 0 && { $set }),
      ...(Object.keys($unset).length > 0 && { $unset }),
    };
    // With forceTheme the update runs even when no field changes, and the stored theme then fills
    // its $set. A $set in change takes the place of that one whole; the two are not merged.
    if (Object.keys(change).length > 0 || forceTheme)
      communities.update(event._id, forceTheme ? { $set: { theme: event.theme }, ...change } : change, {
        forceTheme,
      });
    // Needs the event as it was and as it is now, and therefore comes after the update.
    moveAlong(event, findEvent(event._id), given);
    // Launching comes last, on the fields just stored. For an event that has launched before,
    // another --launch does nothing here.
    if (hasLaunched === true && !event.hasLaunched) communities.launch(event._id);
  });
}

/**
 * What commander hands to update, under the camel-cased names of the options. One that was not
 * given is undefined, which update tells apart from an empty value.
 */
type Options = Appearance &
  Readonly<{
    theme?: string;
    access?: string;
    slug?: string;
    enable?: readonly string[];
    disable?: readonly string[];
    words?: string;
    forceTheme?: boolean;
    launch?: boolean;
    administrator?: string;
    removeAdministrator?: readonly string[];
    eventStaff?: readonly string[];
    removeEventStaff?: readonly string[];
  }>;

/** The event's features after some were switched on and others off. */
const switchFeatures = ({ features = [] }: Community, { enable = [], disable = [] }: Options): string[] =>
  without(uniq([...features, ...enable]), ...disable);

/**
 * Runs while commander reads the arguments, so a wrong colour stops the command before update
 * begins. "#0b5a6b" and "#0B5A6B" pass; "#fff" and "0b5a6b" do not.
 */
function readColor(given: string): string {
  if (!/^#[\da-f]{6}$/i.test(given)) throw new InvalidArgumentError('Write it as in "#0b5a6b".');
  return given;
}

/**
 * Works in three stages: files and options are read without stored data, then the event and the
 * people are looked up and checked, and only then is anything stored. New administrators and staff
 * are appointed before former ones are dismissed, so in a handover the new one is there before the
 * old one goes.
 */
async function update(named: string, file: string | undefined, options: Options): Promise<void> {
  const { theme, access, slug, forceTheme, launch, administrator, logo, banner, color, show, hide } = options;
  // Later entries win, so --theme replaces a theme from the file. The options are compared with
  // undefined rather than tested for truth: an empty --slug gets in here and is then refused by
  // requireNeeded.
  const given: Fields = {
    ...(file !== undefined && readJson(file)),
    ...(theme !== undefined && { theme }),
    ...(access !== undefined && { permissionsMode: access }),
    ...(slug !== undefined && { slug }),
    ...(launch && { hasLaunched: true }),
  };
  const words = options.words === undefined ? undefined : readWords(options.words);
  const { eventStaff = [], removeEventStaff = [], removeAdministrator = [] } = options;
  const others = [logo, banner, color, show, hide, words, options.enable, options.disable];
  const people = [administrator ?? [], removeAdministrator, eventStaff, removeEventStaff].flat();
  // --launch needs no mention, since it already puts a field into given; --force-theme does, as it
  // names none. A file with an empty object and no option beside it counts as idle, too.
  const isIdle = others.every((each) => each === undefined) && !forceTheme && people.length === 0;
  if (Object.keys(given).length === 0 && isIdle)
    throw new Error("Name a file with the fields to set, or an option: --help lists them.");
  const address = administrator === undefined ? undefined : readAddress(administrator);
  const staff = eventStaff.map(readAddress);
  await openStoredData();
  const event = findEvent(named);
  const formerHost = event.appHost();
  const formerStaff = findMembers(event, removeEventStaff);
  const formerAdministrators = findMembers(event, removeAdministrator);
  requireAdministrator(event, formerAdministrators, address);
  requireNeeded(given);
  // Dates are read in the time zone that will hold after the change: one that is given comes
  // before the event's own, and UTC stands in when there is neither. A file that moves an event
  // from London to Paris thus has its times taken as those of Paris.
  Object.assign(given, localDates(given, textOf(given, "timeZone") ?? event.timeZone ?? "UTC"));
  if ("domain" in given) given["domain"] = domainAfter(given, event);
  // With its theme the event gets pages that it may not have yet.
  if (!forceTheme) requireAppearance(event, options);
  // Starts from the stored features and replaces a list from the file. With A and B stored,
  // --enable C --disable A gives B and C; a feature named in both options ends up off.
  if (options.enable ?? options.disable) given["features"] = switchFeatures(event, options);
  changeEvent(event, given, { forceTheme });
  // Looked up again, because the variable event still holds what was there before the change.
  showPlansToVisitors(findEvent(event._id));
  if (words) changeWords(event, words);
  // Building this list does part of the work: changeAppearance and then followEvent run here, and
  // their answers become names in the message. Names from given are listed even if their value is
  // the same as before.
  const changed = [
    ...Object.keys(given),
    ...(forceTheme ? ["what follows from its theme"] : []),
    ...(words ? ["words"] : []),
    ...(await changeAppearance(findEvent(event._id), { logo, banner, color, show, hide })),
    ...(followEvent(findEvent(event._id), event) ? ["banner"] : []),
  ];
  if (changed.length > 0) console.log(`${event.name ?? event._id} has changed: ${changed.join(", ")}`);
  const changedTo = findEvent(event._id);
  // The variable event tells whether it had launched before this run, so --launch together with
  // --slug does not bring up the hint about earlier mails.
  if (event.hasLaunched && changedTo.appHost() !== formerHost)
    console.log(
      `Its address is ${changedTo.appHost()} now, and the links in earlier mails lead nowhere: "invite ${changedTo.slug ?? event._id} --all" sends new ones.`,
    );
  // A new access code calls for the check, and so does switching sign-up on; switching it off does
  // not.
  if ("signUpAccessCode" in given || given["isSignUpEnabled"]) warnOfShortCode(findEvent(event._id));
  for (const line of describeMove(event, findEvent(event._id))) console.log(line);
  // appoint runs first, being an argument, and describeAdministrator puts its outcome into words.
  if (address) console.log(describeAdministrator(event, address, appoint(event, address)));
  for (const each of staff) console.log(describeStaff(event, each, appoint(event, each, "isEventStaff")));
  for (const profile of formerStaff) dismiss(profile, "isEventStaff");
  if (formerStaff.length > 0) console.log(`No longer event staff: ${removeEventStaff.join(", ")}`);
  for (const profile of formerAdministrators) dismiss(profile, "isAdmin");
  if (formerAdministrators.length > 0)
    console.log(`No longer administrators, but still members: ${removeAdministrator.join(", ")}`);
  // Runs after the dismissals, and uniq keeps somebody who lost both roles from being described
  // twice.
  for (const line of describeRest(event, uniq([...removeEventStaff, ...removeAdministrator])))
    console.log(line);
  // The index pairs a profile with the address as it was typed, which holds as long as findMembers
  // answers in the order in which it was asked.
  for (const [index, profile] of formerAdministrators.entries())
    for (const line of describeElsewhere(profile, removeAdministrator[index] ?? "")) console.log(line);
  if (address || formerAdministrators.length > 0) console.log(describeAdministrators(event));
  // Read anew, so that a switch set by this very command counts. Either of the two is enough to
  // keep the hint away.
  const { isAgendaCheckInEnabled, isEventCheckInEnabled } = findEvent(event._id);
  if (staff.length > 0 && !isAgendaCheckInEnabled && !isEventCheckInEnabled)
    console.log(
      'Nobody can be checked in yet: a file with { "isEventCheckInEnabled": true } opens the entrance, "isAgendaCheckInEnabled" the doors of sessions.',
    );
}

/**
 * Registers the command with commander, which refuses values outside the choices before it calls
 * update with the event, the file and the options. Options with "..." arrive as lists, and
 * --banner without a picture arrives as true.
 */
export function updateEvent(program: CommandType): void {
  program
    .command("update-event")
    .description(
      "sets an event's look and fields: its features, sign-in services, settings of outside systems",
    )
    .argument("<event>", "its slug, domain or id")
    .argument(
      "[file]",
      'a JSON file with the fields, as in { "theme": "BLUE_ROCK" }; null removes one, "-" reads the input',
    )
    .addOption(new Option("--theme <name>", "the event's look").choices(valuesOf(THEMES)))
    .addOption(
      new Option("--access <mode>", "how open it is to those who are no members").choices(
        valuesOf(PERMISSIONS_MODES),
      ),
    )
    .option("--slug <text>", "the first part of its address: links in earlier mails lead nowhere then")
    .addOption(
      new Option("--enable <feature...>", "switches features on").choices(ALL_COMMUNITY_FEATURES_VALUES),
    )
    .addOption(
      new Option("--disable <feature...>", "switches features off").choices(ALL_COMMUNITY_FEATURES_VALUES),
    )
    .option("--hide <link...>", "takes links out of the menus, by their names: Maps")
    .option("--show <link...>", "puts them back")
    .option("--logo <picture>", "the picture in the header of its pages")
    .option(
      "--banner [picture]",
      "opens the home page with the event's name, days, place and description, on a picture",
    )
    .option("--color <color>", "the main colour of its pages", readColor)
    .option(
      "--words <file>",
      'a JSON file with its own words for texts of its pages, as in { "sign.in": "Log in" }',
    )
    .option("--force-theme", "builds missing pages and sets the theme's styles again")
    .option(
      "--launch",
      "lets the event write to its members, invitations first; who can read it, --access says",
    )
    .option("--administrator <address>", "lets somebody administer it, with a link to set a password")
    .option("--remove-administrator <address...>", "takes that back; they go on taking part")
    .option(
      "--event-staff <address...>",
      "lets helpers check people in at the doors, each with a link to set a password",
    )
    .option("--remove-event-staff <address...>", "takes that back; they go on taking part")
    .addHelpText(
      "after",
      `
A name in the file can be a path: { "imisIntegration.baseUrl": "https://imis.example.com" }
leaves the other settings of that system as they are.`,
    )
    .action(update);
}
