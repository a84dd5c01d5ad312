/*
 * Lists the Salesforce tenants, each with a loader for its events and, where it has them, loaders
 * for its records and actions for local changes. A tenant has one adapter module, whose import
 * function is shared by all its fetchers; the name given beside it picks the export. Webhook
 * modules are loaded the same way through action. The table is spread into OFFERED in
 * integrations.ts, where describe looks up each name in FEED_DATA_SOURCE_NAMES. A new key must
 * therefore exist there too, which the Record<string, Offered> at the end of this file doesn't
 * check.
 */
import type { Offered } from "korvessa-importer/constants/integrations";
import { action, eventFetcher, fetcher } from "korvessa-importer/constants/loaded-later";
import { shouldSyncDUNVORRAMembershipStatus } from "korvessa-importer/server/webhooks/should-sync";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { DATA_MODEL_NAMES } from "korvessa-utilities/constants/data-import";

/**
 * The values serve as computed keys in dataFetchers. A tenant leaves out the models it doesn't
 * offer, but one that offers events alone still needs the empty object, since Offered requires the
 * member.
 */
const { AGENDA, ORGANIZATIONS, PEOPLE } = DATA_MODEL_NAMES;
const { MEETINGS, MEETINGS_MEMBERSHIPS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/**
 * These are functions and not promises, because an import() run at this level would load every
 * tenant's adapter together with the constants. Calling one again loads nothing anew, as the
 * module cache answers. The path has to be a literal string: from it the compiler knows the
 * exports and can check the names given to fetcher and eventFetcher.
 */
const torvik = () => import("korvessa-importer/server/adapters/salesforce/torvik/torvik");
const pelmora = () => import("korvessa-importer/server/adapters/salesforce/pelmora/pelmora");
const grisolet = () => import("korvessa-importer/server/adapters/salesforce/grisolet/grisolet");
const jolbrek = () => import("korvessa-importer/server/adapters/salesforce/jolbrek/jolbrek");
const tarnveil = () => import("korvessa-importer/server/adapters/salesforce/tarnveil/tarnveil");
/**
 * The names of exports follow no single pattern: this module gives getSalesforceWUZELINEvents, and
 * zephorin has getZephorinEvents beside getSalesforceZephorinPeople. They can't be derived from
 * the tenant's name and have to be written out.
 */
const wuzelin = () => import("korvessa-importer/server/adapters/salesforce/wuzelin/wuzelin");
const pomerath = () => import("korvessa-importer/server/adapters/salesforce/pomerath/pomerath");
const cradlen = () => import("korvessa-importer/server/adapters/salesforce/cradlen/cradlen");
const zephorin = () => import("korvessa-importer/server/adapters/salesforce/zephorin/zephorin");
const rustavel = () => import("korvessa-importer/server/adapters/salesforce/rustavel/rustavel");
const dunvorra = () => import("korvessa-importer/server/adapters/salesforce/dunvorra/dunvorra");
const valtrisk = () => import("korvessa-importer/server/adapters/salesforce/valtrisk/valtrisk");
const orbelint = () => import("korvessa-importer/server/adapters/salesforce/orbelint/orbelint");
const hesperil = () => import("korvessa-importer/server/adapters/salesforce/hesperil/hesperil");
const gavrelot = () => import("korvessa-importer/server/adapters/salesforce/gavrelot/gavrelot");
const skeltharn = () => import("korvessa-importer/server/adapters/salesforce/skeltharn/skeltharn");

/**
 * Hung on inserts and updates of people profiles without a should, and not on meeting memberships,
 * although its name speaks of attendance.
 */
const toJolbrek = action(
  () => import("korvessa-importer/server/webhooks/salesforce/jolbrek/sync-jolbrek-people-attended"),
  "syncJolbrekPeopleAttended",
);
const toOrbelint = action(
  () => import("korvessa-importer/server/webhooks/salesforce/orbelint/sync-orbelint-user"),
  "syncOrbelintUser",
);
/**
 * Used by SALESFORCE_TORVIK only, and only after inserts, so a profile that is changed later
 * doesn't come here again.
 */
const labelMembers = action(
  () => import("korvessa-importer/server/webhooks/salesforce/add-member-label/add-member-label"),
  "addMemberLabel",
);

/**
 * Kept apart because two exports of the module are in use: syncZEPHORINPeopleOnDemand for inserts
 * and for onDemand, syncZEPHORINPeople for updates.
 */
const zephorinPeople = () =>
  import("korvessa-importer/server/webhooks/salesforce/zephorin/sync-zephorin-people");
/** New profiles get their link and their fields, changed ones only the fields. */
const toZephorin = action(zephorinPeople, "syncZEPHORINPeopleOnDemand");

/**
 * Shared by the hook and the onDemand entry of meetings, which call different exports but are
 * given the same ReportedWrite.
 */
const dunvorraMeeting = () =>
  import("korvessa-importer/server/webhooks/salesforce/dunvorra/sync-dunvorra-meeting");
/**
 * Three exports are used: one for inserts and removals, one for updates that pass
 * shouldSyncDUNVORRAMembershipStatus, and one for onDemand that covers membership and status
 * together.
 */
const dunvorraMembership = () =>
  import("korvessa-importer/server/webhooks/salesforce/dunvorra/sync-dunvorra-membership");
/**
 * Has no should, so each insert and each update of a meeting is told. Meetings have no
 * AFTER_REMOVE entry, unlike memberships.
 */
const toDunvorraMeeting = action(dunvorraMeeting, "syncDUNVORRAMeeting");
/**
 * Gets inserts as well as removals, so only the write itself says whether a membership has come or
 * gone. Updates go to syncDUNVORRAMembershipStatus instead.
 */
const toDunvorraMembership = action(dunvorraMembership, "syncDUNVORRAMembership");

/** The customers that keep their event data in a Salesforce organisation of their own. */
export const SALESFORCE_TENANTS = {
  SALESFORCE_TORVIK: {
    eventFetcher: eventFetcher(torvik, "getTorvikEvents"),
    dataFetchers: { [PEOPLE]: fetcher(torvik, "getTorvikPeople") },
    hookActions: { [PEOPLE_PROFILES]: { AFTER_INSERT: { sync: labelMembers } } },
  },
  SALESFORCE_PELMORA: { eventFetcher: eventFetcher(pelmora, "getPelmoraEvents"), dataFetchers: {} },
  SALESFORCE_GRISOLET: {
    eventFetcher: eventFetcher(grisolet, "getGrisoletEvents"),
    dataFetchers: {
      [PEOPLE]: fetcher(grisolet, "getGrisoletPeople"),
      [AGENDA]: fetcher(grisolet, "getGrisoletAgenda"),
      [ORGANIZATIONS]: fetcher(grisolet, "getGrisoletOrganizations"),
    },
  },
  SALESFORCE_JOLBREK: {
    eventFetcher: eventFetcher(jolbrek, "getJolbrekEvents"),
    dataFetchers: { [PEOPLE]: fetcher(jolbrek, "getJolbrekPeople") },
    hookActions: {
      [PEOPLE_PROFILES]: { AFTER_INSERT: { sync: toJolbrek }, AFTER_UPDATE: { sync: toJolbrek } },
    },
  },
  SALESFORCE_TARNVEIL: {
    eventFetcher: eventFetcher(tarnveil, "getTarnveilEvents"),
    dataFetchers: { [PEOPLE]: fetcher(tarnveil, "getTarnveilPeople") },
  },
  SALESFORCE_WUZELIN: {
    eventFetcher: eventFetcher(wuzelin, "getSalesforceWUZELINEvents"),
    dataFetchers: {},
  },
  SALESFORCE_POMERATH: {
    eventFetcher: eventFetcher(pomerath, "getPomerathEvents"),
    dataFetchers: { [PEOPLE]: fetcher(pomerath, "getPomerathPeople") },
  },
  SALESFORCE_CRADLEN: { eventFetcher: eventFetcher(cradlen, "getCradlenEvents"), dataFetchers: {} },
  SALESFORCE_ZEPHORIN: {
    eventFetcher: eventFetcher(zephorin, "getZephorinEvents"),
    dataFetchers: { [PEOPLE]: fetcher(zephorin, "getSalesforceZephorinPeople") },
    hookActions: {
      [PEOPLE_PROFILES]: {
        AFTER_INSERT: { sync: toZephorin },
        AFTER_UPDATE: { sync: action(zephorinPeople, "syncZEPHORINPeople") },
      },
    },
    onDemand: { [PEOPLE_PROFILES]: toZephorin },
  },
  SALESFORCE_RUSTAVEL: {
    eventFetcher: eventFetcher(rustavel, "getRustavelEvents"),
    dataFetchers: { [PEOPLE]: fetcher(rustavel, "getRustavelPeople") },
  },
  SALESFORCE_DUNVORRA: {
    eventFetcher: eventFetcher(dunvorra, "getDunvorraEvents"),
    dataFetchers: {
      [PEOPLE]: fetcher(dunvorra, "getDunvorraPeople"),
      [AGENDA]: fetcher(dunvorra, "getDunvorraAgenda"),
      [ORGANIZATIONS]: fetcher(dunvorra, "getDunvorraOrganizations"),
    },
    hookActions: {
      [MEETINGS]: { AFTER_INSERT: { sync: toDunvorraMeeting }, AFTER_UPDATE: { sync: toDunvorraMeeting } },
      [MEETINGS_MEMBERSHIPS]: {
        AFTER_INSERT: { sync: toDunvorraMembership },
        AFTER_REMOVE: { sync: toDunvorraMembership },
        AFTER_UPDATE: {
          should: shouldSyncDUNVORRAMembershipStatus,
          sync: action(dunvorraMembership, "syncDUNVORRAMembershipStatus"),
        },
      },
    },
    onDemand: {
      [MEETINGS]: action(dunvorraMeeting, "syncDUNVORRAMeetingOnDemand"),
      [MEETINGS_MEMBERSHIPS]: action(dunvorraMembership, "syncDUNVORRAMembershipAndStatusOnDemand"),
    },
  },
  SALESFORCE_VALTRISK: {
    eventFetcher: eventFetcher(valtrisk, "getValtriskEvents"),
    dataFetchers: {
      [PEOPLE]: fetcher(valtrisk, "getValtriskPeople"),
      [AGENDA]: fetcher(valtrisk, "getValtriskAgenda"),
    },
  },
  SALESFORCE_ORBELINT: {
    eventFetcher: eventFetcher(orbelint, "getOrbelintEvents"),
    dataFetchers: { [PEOPLE]: fetcher(orbelint, "getOrbelintPeople") },
    hookActions: {
      [PEOPLE_PROFILES]: { AFTER_INSERT: { sync: toOrbelint }, AFTER_UPDATE: { sync: toOrbelint } },
    },
  },
  SALESFORCE_HESPERIL: {
    eventFetcher: eventFetcher(hesperil, "getHesperilEvents"),
    dataFetchers: { [PEOPLE]: fetcher(hesperil, "getHesperilPeople") },
  },
  SALESFORCE_GAVRELOT: {
    eventFetcher: eventFetcher(gavrelot, "getGavrelotEvents"),
    dataFetchers: { [PEOPLE]: fetcher(gavrelot, "getGavrelotPeople") },
  },
  SALESFORCE_SKELTHARN: {
    eventFetcher: eventFetcher(skeltharn, "getSkeltharnEvents"),
    dataFetchers: { [PEOPLE]: fetcher(skeltharn, "getSkeltharnPeople") },
  },
} as const satisfies Readonly<Record<string, Offered>>;
