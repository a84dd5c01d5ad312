/*
 * Makes an event together with its account, where that is missing, and its administrator, then
 * prints what the operator has to know. The action first checks whatever can be refused, then
 * turns the options into fields, and makeEvent stores the event in one atomic step. Work that the
 * outbox does in between is awaited twice: after the account is made, and after the event is. Only
 * then are an original's appearance and the floor plans dealt with, and the event is read again
 * for the last hints.
 */
import { warnOfShortCode } from "imports/manage/access-code";
import { describeAdministrator, describeAdministrators, readAddress } from "imports/manage/administrators";
import { followEvent } from "imports/manage/appearance";
import { openStoredData } from "imports/manage/data";
import { readEventDates } from "imports/manage/event-dates";
import { readFreeDomain } from "imports/manage/event-domain";
import { findEvent } from "imports/manage/find-event";
import { showPlansToVisitors } from "imports/manage/floor-plan";
import { openPrivateMeetings } from "imports/manage/private-meetings";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { Fields } from "korvessa-platform/ejson";
import { outbox } from "korvessa-platform/jobs/outbox";
import { nestedSelectableCreatorsData } from "korvessa-collections/collections/communities/data-creators/data-creator-types";
import { createUniqueSlug, requireFreeSlug } from "korvessa-collections/collections/communities/slugs";
import type Community from "korvessa-collections/models/communities/community";
import { endClaim } from "korvessa-collections/collections/users/claims";
import { keepAsElsewhere, keepForOwner } from "korvessa-collections/collections/users/owner";
import { TimeFormat } from "korvessa-utilities/common/date-time/time-format";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import { PERMISSIONS_MODES, type PermissionsMode } from "korvessa-utilities/constants/permission-modes";
import { valuesOf } from "korvessa-utilities/constants/table";
import { THEMES } from "korvessa-utilities/constants/themes";
import { createAccount, removeAccount } from "korvessa-utilities/lib/hypervisor/hypervisor-api";
import { type CommandType, InvalidArgumentError, Option } from "korvessa-vendor/commander";

const { ACCOUNTS, COMMUNITIES, USERS } = COLLECTIONS_NAMES;

/** What can be taken over from another event, by the names that the option takes. */
const PARTS = Object.values(nestedSelectableCreatorsData).flatMap(({ key, children = [{ key }] }) =>
  children.map((child) => child.key),
);

/** The account of that name. The registry knows a new one before it hears of the account's events. */
async function findOrCreateAccount(
  companyName: string,
): Promise<Readonly<{ accountId: string; isNew: boolean }>> {
  const accounts = getCollection(ACCOUNTS);
  // Taking two is enough to notice a name that is not unique. The command then stops, since it
  // could not tell whose event this is.
  const [present, another] = accounts.find({ companyName }).fetch();
  if (another) throw new Error(`There are several accounts with the name "${companyName}"`);
  if (present) return { accountId: present._id, isNew: false };
  // The document and the call of createAccount belong to one atomic step, so that a failure of the
  // second does not leave an account that is only half made.
  const accountId = atomic(() => {
    const slug = createUniqueSlug(companyName);
    // A slug of one character or none gets a prefix: "x" becomes "account-x".
    const id = accounts.insert({ companyName, slug: slug.length > 1 ? slug : `account-${slug}` });
    createAccount(id);
    return id;
  });
  return { accountId, isNew: true };
}

const SHOWN_ACCOUNTS = 10;

type NewEvent = Readonly<{
  account: string;
  email: string;
  /** The community's own fields, and which event it takes what from. */
  fields: Fields;
  domain?: string | undefined;
  sampleData: boolean;
}>;

/** Makes an event with all that it needs, or nothing. */
async function makeEvent({
  account,
  email,
  fields,
  domain,
  sampleData,
}: NewEvent): Promise<Readonly<{ event: Community; userId: string; isNewAccount: boolean }>> {
  const { accountId, isNew } = await findOrCreateAccount(account);
  try {
    // This wait cannot be moved into the atomic step below, whose function runs through without
    // awaiting. It follows the making of the account, so that its jobs are done before the event
    // is inserted.
    await outbox.settled();
    return atomic(() => {
      const communities = getCollection(COMMUNITIES);
      endClaim(email, accountId, true);
      const { userId } = getCollection(USERS).findOrCreatePersonProfile({ accountId, email });
      const communityId = communities.insert({ ...fields, accountId }, { loggedUserId: userId, sampleData });
      // The domain is set by an update of its own, after the insert has given the id.
      if (domain) communities.update(communityId, { $set: { domain } });
      // Read back, because the steps below and the caller need the stored document, with what
      // insert and update made of the fields.
      const event = communities.findOne(communityId);
      if (!event) throw new Error(`The event "${communityId}" is gone`);
      keepForOwner(event, email, "isAdmin");
      keepAsElsewhere(event);
      openPrivateMeetings(event);
      return { event, userId, isNewAccount: isNew };
    });
  } catch (error) {
    // A new account was stored in an earlier atomic step, which a failure of the later one does
    // not undo, so it is taken back here by hand. An account that was there before stays as it is.
    // The first error is passed on in both cases.
    if (isNew) {
      atomic(() => getCollection(ACCOUNTS).remove(accountId));
      removeAccount(accountId);
    }
    throw error;
  }
}

/** Whoever repeats a command that was broken off would get a second event, under an address made up for it. */
function requireNewName(account: string, name: string, address: string): void {
  // Events that were removed don't count, and neither does an event of the same name in another
  // account. The check runs only without --slug: whoever gives one has said that a second event is
  // meant.
  const events = getCollection(COMMUNITIES).find({ name, removedAt: null }).fetch();
  const present = events.find((event) => event.getAccount()?.companyName === account);
  if (present)
    throw new Error(
      `${name} is there already, at ${present.appHost()}. Another event of that name needs a --slug. "update-event ${present.slug} --administrator ${address}" gives a new link to administer the present one.`,
    );
}

/** How days and times are written where the event takes place. */
function clocksOf(timeZone: string): Fields {
  // The beginning of the zone's name alone decides: "America/Chicago" gives US dates and AM/PM,
  // "Europe/Oslo" the other order of dates and 24 hours.
  const isUSDateFormat = timeZone.startsWith("America/");
  return { isUSDateFormat, timeFormat: isUSDateFormat ? TimeFormat.AMPM : TimeFormat.HOURS24 };
}

/** Who reads an event before anybody is invited. */
const READERS: Readonly<Record<PermissionsMode, string>> = {
  [PERMISSIONS_MODES.PUBLIC]: "Whoever has this address can read nearly all of it, people included",
  [PERMISSIONS_MODES.SEMI_PRIVATE]: "Whoever has this address can read its agenda, speakers and exhibitors",
  [PERMISSIONS_MODES.PRIVATE]: "Only its members can read it",
};

/**
 * USUAL is declared further down, which works because a default value is evaluated at the call,
 * when the module has been loaded. An event that is private already gets no advice to close it.
 */
function describeReaders({ slug = "", permissionsMode = USUAL.permissionsMode }: Community): string {
  const isClosed = permissionsMode === PERMISSIONS_MODES.PRIVATE;
  return `${READERS[permissionsMode]}, from now on${isClosed ? "." : `. Until you have them read it: "update-event ${slug} --access PRIVATE".`}`;
}

/** Whoever misspells an account gets another one, whose people and settings are others. */
function describeAccount({ accountId, slug }: Community): string {
  const accounts = getCollection(ACCOUNTS)
    .find({}, { sort: { companyName: 1 } })
    .fetch();
  const others = accounts.filter(({ _id }) => _id !== accountId).map(({ companyName }) => companyName);
  // With twelve other accounts the first ten by name are shown, followed by ", …"; with exactly
  // ten there is no ellipsis.
  const shown = others.slice(0, SHOWN_ACCOUNTS).join(", ") + (others.length > SHOWN_ACCOUNTS ? ", …" : "");
  const name = accounts.find(({ _id }) => _id === accountId)?.companyName;
  return `The account "${name}" is new${
    others.length > 0
      ? `, beside ${shown}. If one of those was meant: "remove-event ${slug} --for-good", and make it again.`
      : "."
  }`;
}

type Options = Readonly<{
  account: string;
  name: string;
  email: string;
  starts: string;
  ends: string;
  timeZone?: string;
  location?: string;
  description?: string;
  theme?: string;
  access?: string;
  slug?: string;
  domain?: string;
  samples?: boolean;
  copyFrom?: string;
  parts: string[];
}>;

/**
 * Used for both the account and the event. Trimming matters because names are compared exactly
 * later: " Kelp " would otherwise not find the account "Kelp" and would make a second one.
 */
function readName(given: string): string {
  if (!given.trim()) throw new InvalidArgumentError("It needs a name.");
  return given.trim();
}

/**
 * Copying stays within one account. The name is compared with the text of --account, so this also
 * fails where that account does not exist yet.
 */
function findBase(named: string, account: string): Community {
  const base = findEvent(named);
  if (base.getAccount()?.companyName === account) return base;
  throw new Error(`"${named}" belongs to another account: nothing can be copied from it`);
}

const USUAL = { theme: THEMES.GREENCON, permissionsMode: PERMISSIONS_MODES.SEMI_PRIVATE } as const;

/** The new event's own fields. What is not said comes from the event that it is copied from, else is as usual. */
function fieldsOf(given: Options, original: Community | undefined): Fields {
  const { name, slug, location, description } = given;
  // Settled before the rest, since the dates and the way clocks are written both depend on it.
  // With --time-zone Europe/Berlin and an original in Europe/Oslo the dates are read for Berlin;
  // without the option, for Oslo; without an original too, for the zone of this machine.
  const timeZone = given.timeZone ?? original?.timeZone ?? Intl.DateTimeFormat().resolvedOptions().timeZone;
  // Slug, location and description are left out when they are missing or empty, so that the insert
  // gets no such key. They are not taken from the original here, unlike the theme, the time zone
  // and the access.
  return {
    name,
    theme: given.theme ?? original?.theme ?? USUAL.theme,
    timeZone,
    ...readEventDates(given.starts, given.ends, timeZone),
    permissionsMode: given.access ?? original?.permissionsMode ?? USUAL.permissionsMode,
    ...clocksOf(timeZone),
    ...(slug && { slug }),
    ...(location && { location }),
    ...(description && { description }),
    ...(original
      ? { baseCommunityId: original._id, featuresToCopy: given.parts, features: original.features }
      : {
          // Where members are not allowed to, the list of whom they want to meet would stay empty.
          allowWantToMeetOtherAttendees: true,
          allowWantToMeetOrganizations: true,
          // Members choose how long ahead they are reminded, and expect that they are.
          isPublicMeetingsReminderEnabled: true,
          isPrivateMeetingsReminderEnabled: true,
        }),
  };
}

async function create(given: Options): Promise<void> {
  const { account, name, slug, copyFrom, samples = false } = given;
  // This compares the array itself and not what it holds. Commander passes on the very PARTS given
  // as default when --parts is absent, and a new array when it is used, so even naming every part
  // counts as a choice. A copy of PARTS as the default would make each call without --copy-from
  // fail.
  if (copyFrom === undefined && given.parts !== PARTS)
    throw new Error("Parts are taken over from another event: name it with --copy-from");
  const email = readAddress(given.email);
  // A copy needs an event that exists, so only a command without --copy-from may begin a new
  // store.
  await openStoredData({ mayBegin: copyFrom === undefined });
  if (samples && !isDevelopment())
    throw new Error('Samples are made only where the setting public.environment is "development"');
  // From here to fieldsOf nothing is written yet: a name, slug, domain or original that is refused
  // leaves no account and no event behind.
  if (slug === undefined) requireNewName(account, name, email);
  else requireFreeSlug(slug);
  const domain = given.domain === undefined ? undefined : readFreeDomain(given.domain);
  const original = copyFrom === undefined ? undefined : findBase(copyFrom, account);
  const fields = fieldsOf(given, original);
  const { event, userId, isNewAccount } = await makeEvent({
    account,
    email,
    fields,
    domain,
    sampleData: samples,
  });
  // What another event's pages hold is copied now; only then is the event there.
  await outbox.settled();
  if (original) followEvent(event, original);
  showPlansToVisitors(event);
  // The hint is left out when the operator has chosen an address, be it by --slug or by --domain.
  const hint =
    (slug ?? given.domain)
      ? ""
      : `\nAnother address, before you tell it: "update-event ${event.slug} --slug NAME".`;
  // Each note is about something that was not said outright: an account that had to be made, or a
  // time zone taken from the original or this machine.
  const notes = [
    ...(isNewAccount ? [describeAccount(event)] : []),
    ...(given.timeZone === undefined
      ? [
          `Its days and hours are those of ${event.timeZone}. For a place elsewhere, set { "timeZone": "Europe/Oslo" } in a file: "update-event ${event.slug} FILE".`,
        ]
      : []),
  ];
  console.log(`
${name} is at ${event.appHost()}${hint}
${[describeReaders(event), ...notes].join("\n")}
Its pages are there a few seconds later, as soon as a server runs.
${describeAdministrator(event, email, userId)}
${describeAdministrators(event)}`);
  // The event from makeEvent was read before the outbox settled and before followEvent ran. What
  // is said about signing up needs the state after them, hence a fresh read.
  const copied = findEvent(event._id);
  if (original && copied.isSignUpEnabled && copied.signUpAccessCode)
    console.log(
      `People can join with the access code of ${original.name ?? original._id}, from now on. For another one, set { "signUpAccessCode": "harbour in spring" } in a file: "update-event ${copied.slug} FILE".`,
    );
  warnOfShortCode(copied);
}

/**
 * Commander itself refuses missing required options, empty names and unknown choices, before the
 * action runs. The address, the dates, the slug and the domain are checked later, in create, some
 * of them with the help of the store.
 */
export function createEvent(program: CommandType): void {
  program
    .command("create-event")
    .description("makes an event with its pages, and its administrator")
    .requiredOption("--account <name>", "whose event it is; an account that is missing is made too", readName)
    .requiredOption("--name <name>", "what the event is called", readName)
    .requiredOption("--email <address>", "who will administer it")
    .requiredOption("--starts <date>", "its first day, as in 2027-05-04, or with a time: 2027-05-04T09:00")
    .requiredOption("--ends <date>", "its last day")
    .option(
      "--time-zone <zone>",
      "of the place, as in Europe/Berlin: that of the event it is copied from, or of this machine",
    )
    .option("--location <text>", 'the place, as in "Halvorsund, Old Boatyard"')
    .option("--description <text>", "what it is about, in a sentence")
    .addOption(
      new Option(
        "--theme <name>",
        `its look: that of the event it is copied from, or ${USUAL.theme}`,
      ).choices(valuesOf(THEMES)),
    )
    .addOption(
      new Option(
        "--access <mode>",
        `how open it is to those who are no members: as the event it is copied from, or ${USUAL.permissionsMode}`,
      ).choices(valuesOf(PERMISSIONS_MODES)),
    )
    .option("--slug <text>", "the first part of its address; without it the name gives one")
    .option("--domain <host>", "a host name of its own, which leads to this server")
    .option("--samples", "in development, fills it with made-up people and sessions to look at")
    .option("--copy-from <event>", "takes over parts of another event of the account")
    .addOption(new Option("--parts <part...>", "which parts").choices(PARTS).default(PARTS, "all"))
    .action(create);
}
