/*
 * Builds the table of outside systems: how records and events are read from each, and which local
 * changes are told to it. OFFERED holds the entries by data source name, with the Salesforce
 * tenants spread in from a table of their own. describe joins an entry with the value that
 * FEED_DATA_SOURCE_NAMES has for the same name, and INTEGRATIONS collects the results once, when
 * the module is evaluated. Adapters and most webhooks are wrapped by fetcher, eventFetcher or
 * action, so their code is imported when one of them is called, while the should checks, the date
 * formats and notAvailable are imported at once.
 */
import type { ReportedWrite } from "korvessa-collections/collections/helpers/webhooks";
import {
  AIEVOLUTION_DATE_TIME_FORMAT,
  AVENTRI_DATE_TIME_FORMAT,
  CADMIUM_DATE_TIME_FORMAT,
  ESHOW_DATE_TIME_FORMAT,
  FAKE_DATE_TIME_FORMAT,
  MARKETO_DATE_TIME_FORMAT,
  MICROSOFT_DATE_TIME_FORMAT,
} from "korvessa-importer/constants/date-time-formats";
import { action, eventFetcher, fetcher } from "korvessa-importer/constants/loaded-later";
import { SALESFORCE_TENANTS } from "korvessa-importer/constants/salesforce-tenants";
import type { DataFetcher, EventFetcher } from "korvessa-importer/server/adapters/common/data-fetcher";
import { notAvailable } from "korvessa-importer/server/webhooks/not-available";
import {
  shouldCreateYourmembershipCEUCredit,
  shouldSyncAventriPeople,
  shouldSyncEloquaMeetingAttendance,
  shouldSyncMarketoBolvaneMeetingAttendance,
  shouldSyncMarketoFennarokMeetingAttendance,
  shouldSyncMicrosoftAttendance,
} from "korvessa-importer/server/webhooks/should-sync";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FEED_DATA_SOURCE_NAMES, type FeedDataSource } from "korvessa-utilities/constants/data-feeds";
import { DATA_MODEL_NAMES } from "korvessa-utilities/constants/data-import";
import { keysOf, type ValueOf } from "korvessa-utilities/constants/table";

/** Tells the outside system what has changed here. */
export type HookAction = Readonly<{
  /** Without it, of every change. */
  should?: (write: Pick<ReportedWrite, "document" | "previousDocument" | "modifier">) => boolean;
  /**
   * Gets the whole reported write, whereas should sees only the document, its previous state and
   * the modifier. The promise is of unknown, so a caller can wait for it or see it fail, but can't
   * count on an answer in it. A function made by action also rejects when the import of its module
   * fails.
   */
  sync: (params: ReportedWrite) => Promise<unknown>;
}>;

/**
 * The part of an integration that is written by hand; key and slug are added by describe.
 * salesforce-tenants.ts and loaded-later.ts take their types from this file with import type,
 * which is erased on compilation. That matters because this file imports values from both of them:
 * a value import in the other direction would close a cycle at run time, and OFFERED could then be
 * built from tables that aren't filled yet.
 */
export type Offered = Readonly<{
  /**
   * Required even when there is nothing to fetch, so systems that only offer events or only hear
   * of changes state an empty object, as IMIS and JIFFLENOW_USERS do. The keys are the values of
   * DATA_MODEL_NAMES, not its member names, hence the computed keys below. Partial makes each
   * lookup possibly undefined: APTIFY, for one, has people but no agenda.
   */
  dataFetchers: Readonly<Partial<Record<ValueOf<typeof DATA_MODEL_NAMES>, DataFetcher>>>;
  /** How its records' dates are written. */
  dateFormat?: string;
  /** By the name of the collection. */
  hookActions?: Readonly<
    Record<string, Readonly<Partial<Record<ReportedWrite["hookActionType"], HookAction>>>>
  >;
  /** What somebody can have told at any time, for a document of a collection. */
  onDemand?: Readonly<Record<string, HookAction["sync"]>>;
  /** The events that a connection offers. */
  eventFetcher?: EventFetcher;
}>;

/**
 * An offer together with its identity. Apart from dataFetchers, what comes from Offered stays
 * optional here, so code that is given an Integration has to check for hookActions, onDemand,
 * dateFormat and eventFetcher before it uses them.
 */
export type Integration = Offered &
  Readonly<{
    /** The data source that a feed names. */
    key: FeedDataSource;
    /**
     * Any string as far as the type goes, while key is held to FeedDataSource. describe fills both
     * with the same value.
     */
    slug: string;
  }>;

/** What the systems hear that only take, or also take. */
const toAventri = action(
  () => import("korvessa-importer/server/webhooks/aventri/sync-aventri-people"),
  "syncAventriPeople",
);
/**
 * Calling action imports nothing yet; the import starts with the first write that gets here, and
 * later ones are answered from the module cache. The export's name is checked against the type of
 * the imported module, so a renamed export fails on compilation and not with the first attendance.
 */
const toEloqua = action(
  () => import("korvessa-importer/server/webhooks/eloqua/sync-eloqua-meeting-attendance"),
  "syncEloquaMeetingAttendance",
);
/**
 * Serves inserts and updates of people profiles alike, with no should for either, so it is meant
 * to hear of every such write. The hookActionType of the write tells the two apart.
 */
const toJifflenow = action(
  () => import("korvessa-importer/server/webhooks/jifflenow/sync-jifflenow-user"),
  "syncJifflenowUser",
);
/**
 * Belongs to MARKETO_BOLVANE alone. MARKETO_FENNAROK listens to the same event but has a should of
 * its own and the result of notAvailable as its sync, so the two entries can't share an action.
 */
const toMarketoBolvane = action(
  () => import("korvessa-importer/server/webhooks/marketo/sync-marketo-bolvane-meeting-attendance"),
  "syncMarketoBolvaneMeetingAttendance",
);
/**
 * Hung on inserted meeting memberships, though its name speaks of people. ON24 has no AFTER_UPDATE
 * entry, so a later change of a membership isn't told.
 */
const toOn24 = action(
  () => import("korvessa-importer/server/webhooks/on24/sync-on24-people"),
  "syncOn24People",
);
/**
 * Hears of updated meeting memberships for which shouldCreateYourmembershipCEUCredit answers true.
 * That check can't live in the module loaded here: should returns a plain boolean and so can't
 * wait for an import, which is why the checks come from should-sync, imported up front.
 */
const creditInYourMembership = action(
  () => import("korvessa-importer/server/webhooks/yourmembership/create-yourmembership-ceu-credit"),
  "createYourmembershipCEUCredit",
);
/**
 * The second action for the same system, in a module apart from the credit: this one follows
 * people profiles, the other memberships, and each is loaded only when its own kind of write
 * occurs. It has no should, so an update of a profile is told whichever field has changed.
 */
const toYourMembership = action(
  () => import("korvessa-importer/server/webhooks/yourmembership/update-yourmembership-person-profile"),
  "updateYourMembershipPersonProfile",
);

/**
 * Taken apart so that the values can serve as computed keys. If a name were missing here, its key
 * would become the text "undefined" at run time; it is the compiler that refuses such a name, both
 * in this line and where satisfies compares the finished table with Offered.
 */
const { AGENDA, AGENDA_PARENTS, ORGANIZATIONS, PEOPLE, PRIVATE_MEETINGS } = DATA_MODEL_NAMES;
/**
 * Unlike the data models, these keys aren't checked further on: hookActions and onDemand accept
 * any string, so a hook placed under the wrong collection still compiles. Only the events below a
 * collection, such as AFTER_UPDATE, are held to the hookActionType of ReportedWrite.
 */
const { MEETINGS_MEMBERSHIPS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** What can be had from each outside system that has an adapter, by the name of its data source. */
const OFFERED = {
  AIEVOLUTION: {
    dateFormat: AIEVOLUTION_DATE_TIME_FORMAT,
    dataFetchers: {
      [AGENDA_PARENTS]: fetcher(
        () => import("korvessa-importer/server/adapters/ai-evolution/get-aievolution-agenda-parents"),
        "getAiEvolutionAgendaParents",
      ),
      [AGENDA]: fetcher(
        () => import("korvessa-importer/server/adapters/ai-evolution/get-aievolution-agenda-child"),
        "getAiEvolutionAgendaChild",
      ),
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/ai-evolution/get-aievolution-people"),
        "getAiEvolutionPeople",
      ),
    },
  },
  APTIFY: {
    dataFetchers: {
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/aptify/get-aptify-people"),
        "getAptifyPeople",
      ),
    },
  },
  AVENTRI: {
    hookActions: {
      [PEOPLE_PROFILES]: { AFTER_UPDATE: { should: shouldSyncAventriPeople, sync: toAventri } },
    },
    dateFormat: AVENTRI_DATE_TIME_FORMAT,
    dataFetchers: {
      [AGENDA]: fetcher(
        () => import("korvessa-importer/server/adapters/aventri/get-meetings"),
        "getMeetings",
      ),
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/aventri/get-aventri-people"),
        "getAventriPeople",
      ),
    },
  },
  CADMIUM_PELMORA: {
    dateFormat: CADMIUM_DATE_TIME_FORMAT,
    dataFetchers: {
      [AGENDA]: fetcher(
        () => import("korvessa-importer/server/adapters/cadmium/pelmora/get-cadmium-pelmora-presentations"),
        "getCadmiumPelmoraPresentations",
      ),
    },
  },
  CADMIUM_QUENDAL: {
    dateFormat: CADMIUM_DATE_TIME_FORMAT,
    dataFetchers: {
      [AGENDA]: fetcher(
        () => import("korvessa-importer/server/adapters/cadmium/quendal/get-cadmium-quendal-agenda"),
        "getCadmiumQuendalAgenda",
      ),
      [ORGANIZATIONS]: fetcher(
        () => import("korvessa-importer/server/adapters/cadmium/quendal/get-cadmium-quendal-organizations"),
        "getCadmiumQuendalPosters",
      ),
    },
  },
  CADMIUM_SILVENT: {
    dateFormat: CADMIUM_DATE_TIME_FORMAT,
    dataFetchers: {
      [AGENDA]: fetcher(
        () => import("korvessa-importer/server/adapters/cadmium/silvent/get-cadmium-silvent-agenda"),
        "getCadmiumSilventAgenda",
      ),
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/cadmium/silvent/get-cadmium-silvent-speakers"),
        "getCadmiumSilventSpeakers",
      ),
    },
  },
  ELOQUA: {
    hookActions: {
      [MEETINGS_MEMBERSHIPS]: {
        AFTER_UPDATE: { should: shouldSyncEloquaMeetingAttendance, sync: toEloqua },
      },
    },
    dataFetchers: {
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/eloqua/get-eloqua-people"),
        "getEloquaPeople",
      ),
    },
  },
  EUCLID_TAMSEL: {
    dataFetchers: {
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/euclid/tamsel/get-euclid-tamsel-people"),
        "getEuclidTAMSELPeople",
      ),
    },
  },
  EVENTBRITE: {
    dataFetchers: {
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/eventbrite/get-eventbrite-people"),
        "getEventbritePeople",
      ),
    },
  },
  EXPERIENT: {
    dataFetchers: {
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/experient/get-experient-people"),
        "getExperientPeople",
      ),
    },
  },
  FAKE_DATA: {
    dateFormat: FAKE_DATE_TIME_FORMAT,
    dataFetchers: {
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/fake/get-fake-people"),
        "getFakePeople",
      ),
      [AGENDA]: fetcher(
        () => import("korvessa-importer/server/adapters/fake/get-fake-agenda"),
        "getFakeAgenda",
      ),
      [PRIVATE_MEETINGS]: fetcher(
        () => import("korvessa-importer/server/adapters/fake/get-fake-private-meetings"),
        "getFakePrivateMeetings",
      ),
      [ORGANIZATIONS]: fetcher(
        () => import("korvessa-importer/server/adapters/fake/get-fake-organizations"),
        "getFakeOrganizations",
      ),
    },
  },
  FREEMAN_FUZION: {
    dataFetchers: {
      [AGENDA]: fetcher(
        () => import("korvessa-importer/server/adapters/freeman-fuzion/get-freeman-fuzion-agenda"),
        "getFreemanFuzionAgenda",
      ),
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/freeman-fuzion/get-freeman-fuzion-people"),
        "getFreemanFuzionPeople",
      ),
    },
  },
  HUBSPOT: { dataFetchers: {} },
  IMIS: {
    dataFetchers: {},
    eventFetcher: eventFetcher(
      () => import("korvessa-importer/server/adapters/imis/get-imis-events"),
      "getImisEvents",
    ),
  },
  IMPEXIUM: {
    dataFetchers: {
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/impexium/get-impexium-people"),
        "getImpexiumPeople",
      ),
    },
    eventFetcher: eventFetcher(
      () => import("korvessa-importer/server/adapters/impexium/get-impexium-events"),
      "getImpexiumEvents",
    ),
  },
  /** Only hears of people. The meetings that it brings are read without an adapter, by the feed's own key. */
  JIFFLENOW_USERS: {
    dataFetchers: {},
    hookActions: {
      [PEOPLE_PROFILES]: { AFTER_INSERT: { sync: toJifflenow }, AFTER_UPDATE: { sync: toJifflenow } },
    },
  },
  MAP_YOUR_SHOW: { dataFetchers: {} },
  MARKETO_BOLVANE: {
    hookActions: {
      [MEETINGS_MEMBERSHIPS]: {
        AFTER_UPDATE: { should: shouldSyncMarketoBolvaneMeetingAttendance, sync: toMarketoBolvane },
      },
    },
    dateFormat: MARKETO_DATE_TIME_FORMAT,
    dataFetchers: {
      [AGENDA]: fetcher(
        () => import("korvessa-importer/server/adapters/marketo/bolvane/get-marketo-bolvane-agenda"),
        "getMarketoBolvaneAgenda",
      ),
    },
  },
  MARKETO_FENNAROK: {
    hookActions: {
      [MEETINGS_MEMBERSHIPS]: {
        AFTER_UPDATE: { should: shouldSyncMarketoFennarokMeetingAttendance, sync: notAvailable("Marketo") },
      },
    },
    dataFetchers: {
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/marketo/fennarok/get-marketo-fennarok-people"),
        "getMarketoFennarokPeople",
      ),
    },
  },
  MEMBERCLICKS: {
    dataFetchers: {},
    eventFetcher: eventFetcher(
      () => import("korvessa-importer/server/adapters/memberclicks/get-memberclicks-events"),
      "getMemberclicksEvents",
    ),
  },
  MEMBERSUITE: {
    dataFetchers: {
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/membersuite/get-membersuite-people"),
        "getMembersuitePeople",
      ),
    },
    eventFetcher: eventFetcher(
      () => import("korvessa-importer/server/adapters/membersuite/get-membersuite-events"),
      "getMembersuiteEvents",
    ),
  },
  MICROSOFT: {
    hookActions: {
      [MEETINGS_MEMBERSHIPS]: {
        AFTER_UPDATE: { should: shouldSyncMicrosoftAttendance, sync: notAvailable("Dynamics 365") },
      },
    },
    dateFormat: MICROSOFT_DATE_TIME_FORMAT,
    dataFetchers: {
      [AGENDA]: fetcher(
        () => import("korvessa-importer/server/adapters/microsoft/get-microsoft-agenda"),
        "getMicrosoftAgenda",
      ),
      [ORGANIZATIONS]: fetcher(
        () => import("korvessa-importer/server/adapters/microsoft/get-microsoft-organization"),
        "getMicrosoftOrganization",
      ),
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/microsoft/get-microsoft-people"),
        "getMicrosoftPeople",
      ),
    },
    eventFetcher: eventFetcher(
      () => import("korvessa-importer/server/adapters/microsoft/get-microsoft-events"),
      "getMicrosoftEvents",
    ),
  },
  NETFORUM: {
    dataFetchers: {},
    eventFetcher: eventFetcher(
      () => import("korvessa-importer/server/adapters/netforum/get-netforum-events"),
      "getNetforumEvents",
    ),
  },
  NETFORUM_PRO: {
    dataFetchers: {},
    eventFetcher: eventFetcher(
      () => import("korvessa-importer/server/adapters/netforum-pro/get-netforum-pro-events"),
      "getNetforumProEvents",
    ),
  },
  NIMBLE_AMS: {
    dataFetchers: {
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/nimble-ams/get-nimble-ams-people"),
        "getNimbleAMSPeople",
      ),
    },
  },
  ON24: {
    hookActions: { [MEETINGS_MEMBERSHIPS]: { AFTER_INSERT: { sync: toOn24 } } },
    dataFetchers: {
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/on24/get-on24-people"),
        "getOn24People",
      ),
    },
  },
  OPEN_WATER: {
    dataFetchers: {
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/open-water/get-open-water-people"),
        "getOpenWaterPeople",
      ),
    },
  },
  PERSONIFY: {
    dataFetchers: {
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/personify/get-personify-people"),
        "getPersonifyPeople",
      ),
    },
  },
  PROTECH: { dataFetchers: {} },
  ...SALESFORCE_TENANTS,
  SCHOLAR_ONE: {
    dateFormat: ESHOW_DATE_TIME_FORMAT,
    dataFetchers: {
      [AGENDA_PARENTS]: fetcher(
        () => import("korvessa-importer/server/adapters/scholar-one/get-scholar-one-agenda-parents"),
        "getScholarOneAgendaParents",
      ),
    },
  },
  SOCIOUS: {
    dataFetchers: {
      [AGENDA]: fetcher(
        () => import("korvessa-importer/server/adapters/socious/get-socious-agenda"),
        "getSociousAgenda",
      ),
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/socious/get-socious-people"),
        "getSociousPeople",
      ),
    },
    eventFetcher: eventFetcher(
      () => import("korvessa-importer/server/adapters/socious/get-socious-events"),
      "getSociousEvents",
    ),
  },
  SPLASH_THAT: {
    dataFetchers: {
      [PEOPLE]: fetcher(
        () => import("korvessa-importer/server/adapters/splashthat/api-wrappers/get-splash-people"),
        "getSplashPeople",
      ),
    },
  },
  YOURMEMBERSHIP: {
    hookActions: {
      [MEETINGS_MEMBERSHIPS]: {
        AFTER_UPDATE: { should: shouldCreateYourmembershipCEUCredit, sync: creditInYourMembership },
      },
      [PEOPLE_PROFILES]: {
        AFTER_INSERT: { sync: toYourMembership },
        AFTER_UPDATE: { sync: toYourMembership },
      },
    },
    dataFetchers: {
      [AGENDA]: fetcher(
        () => import("korvessa-importer/server/adapters/yourmembership/get-yourmembership-agenda"),
        "getYourmembershipAgenda",
      ),
    },
  },
} as const satisfies Partial<Record<keyof typeof FEED_DATA_SOURCE_NAMES, Offered>>;

/**
 * The entry is spread last, so a key or slug inside it would win over the two set here; Offered
 * declares neither, and it should stay so. For "IMIS" the result is key and slug, both
 * FEED_DATA_SOURCE_NAMES.IMIS, with an empty dataFetchers and the eventFetcher. The copy is
 * shallow: dataFetchers and hookActions remain the same objects as in OFFERED. The parameter can
 * be this narrow because as const satisfies checks the table without widening its keys to all data
 * sources.
 */
const describe = (name: keyof typeof OFFERED): Integration => ({
  key: FEED_DATA_SOURCE_NAMES[name],
  slug: FEED_DATA_SOURCE_NAMES[name],
  ...OFFERED[name],
});

/**
 * Keyed by the names used in OFFERED, such as AVENTRI, and not by the value in key; whoever has
 * only a feed's data source must compare it with the key of each integration. Object.fromEntries
 * doesn't keep track of which names it was given, so the type is Partial and a lookup has to allow
 * for undefined. A data source that FEED_DATA_SOURCE_NAMES knows but OFFERED doesn't has no entry
 * here. Building the table calls none of the fetchers or actions, so no adapter is loaded by it.
 */
export const INTEGRATIONS: Readonly<Partial<Record<keyof typeof OFFERED, Integration>>> = Object.fromEntries(
  keysOf(OFFERED).map((name) => [name, describe(name)]),
);
