/** What a setting's value must be. */
export type SettingType = "boolean" | "list" | "number" | "object" | "text";

export type KnownSetting = Readonly<{
  type: SettingType;
  says: string;
  /** The only texts that mean something. */
  choices?: readonly string[];
  /** What a text, or each of a list, must look like, with the words for whoever has written another. An empty one is none. */
  form?: Readonly<{ pattern: RegExp; says: string }>;
}>;

const HOST = {
  pattern: /^(https?:\/\/)?[^\s/?#@:]+(:\d+)?\/?$/i,
  says: "must be an address as in https://app.example.com",
};

const WEB_ADDRESS = { pattern: /^https?:\/\/[^\s/]/i, says: "must begin with http:// or https://" };

const MAIL_ADDRESS = {
  pattern: /^[^\s@<>]+@[^\s@<>]+$/,
  says: "must be an e-mail address as in events@example.com",
};

const DATABASE = {
  pattern: /^postgres(ql)?:\/\/\S+$/i,
  says: "must be an address as in postgresql://user:password@host/name",
};

/**
 * Every setting, by its dotted path in the settings file, with what it does. What stands under `public` also
 * reaches the browser. A module that reads a new setting adds its line here: the server warns of names in the
 * file that are not listed, and does not start with a value of another type.
 */
export const KNOWN_SETTINGS: Readonly<Record<string, KnownSetting>> = {
  "apiKeys.microsoft.clientId": {
    type: "text",
    says: "The id of the app registration with which events are imported from Dynamics 365.",
  },
  "apiKeys.microsoft.clientSecret": { type: "text", says: "The secret of that app registration." },
  "apiKeys.microsoft.redirectHost": {
    type: "text",
    form: HOST,
    says: "Outside production: the host that the app registration knows instead of the admin site's.",
  },
  "apiKeys.salesforce.consumerSecret": {
    type: "text",
    says: "The secret of the connected app by which Salesforce knows this installation.",
  },
  "apiKeys.splashthat.applicationSecret": {
    type: "text",
    says: "The secret of the application by which Splash knows this installation.",
  },
  "apiKeys.wowza.location": {
    type: "text",
    says: "The streaming service's region from which recorded videos are played (us_west_california).",
  },
  "apiKeys.wowza.token": {
    type: "text",
    says: "The token of the streaming service, which plays recorded videos when their meetings begin. Without it they can only be watched as files.",
  },
  "apiKeys.zoom.accountId": {
    type: "text",
    says: "The account's id at the video service. With it the tokens of calls are fetched there; without it they are signed with the secret, as only older accounts allow.",
  },
  "apiKeys.zoom.accountIdSubAccount": { type: "text", says: "The same for the account below it." },
  "apiKeys.zoom.apiKey": {
    type: "text",
    says: "The key, or client id, of the account at the video service that holds live meetings. It should be an account for events alone: all its active users serve as hosts, the basic ones for private meetings, the licensed ones for sessions. Without it there are no live meetings.",
  },
  "apiKeys.zoom.apiKeySubAccount": {
    type: "text",
    says: "The key of the account below it that keeps the recordings. Without one the main account keeps them.",
  },
  "apiKeys.zoom.apiSecret": { type: "text", says: "The secret of `apiKey`." },
  "apiKeys.zoom.apiSecretSubAccount": { type: "text", says: "The secret of `apiKeySubAccount`." },
  "apiKeys.zoom.webhookSecret": {
    type: "text",
    says: "The secret with which the video service signs its events. Have it send those of started and ended meetings and webinars, and of completed recordings, to /zoom/events: else nobody sees that a meeting is live, and its recording comes up to an hour later.",
  },
  apiSecretKey: {
    type: "text",
    says: "The secret by which other servers are let in to the API server: they say it with the method `api.trust`. Without it nobody is.",
  },
  backupFolder: {
    type: "text",
    says: "Where the daily backups go, best on another disk. Without it they lie beside the data.",
  },
  databaseReplicaUrl: {
    type: "text",
    form: DATABASE,
    says: "The address of a standby machine of that database. Counts, exports and what may be a moment old are read there.",
  },
  databaseUrl: {
    type: "text",
    form: DATABASE,
    says: 'The address of a PostgreSQL database that keeps the documents, so that servers on several machines can share them: "postgresql://user:password@host/name". It needs `secretsKey` too. Without it they lie in an embedded file.',
  },
  disableQrCodeGeneration: {
    type: "boolean",
    says: "No QR codes are made for people and their sign-in.",
  },
  filestackSecret: {
    type: "text",
    says: "The secret with which calls to the file service are signed.",
  },
  filestackWorkflows: {
    type: "list",
    says: "The ids of the file service's workflows that prepare a video for streaming.",
  },
  frameAncestors: {
    type: "list",
    form: { pattern: /^[\w:/.*-]+$/, says: 'must hold sites as in "https://*.example.com"' },
    says: 'Further sites that may show the app in a frame, as in "https://*.example.com".',
  },
  "hooksTimerDebugger.isEnabled": {
    type: "boolean",
    says: "Logs the slow hooks of document operations.",
  },
  "hooksTimerDebugger.threshold": {
    type: "number",
    says: "How many milliseconds a hook may take before it is logged.",
  },
  hypervisorApiSecretKey: {
    type: "text",
    says: "The secret that calls to the account registry bring.",
  },
  jobsSecretKey: {
    type: "text",
    says: "The secret that a call from another server must bring to create a job, and that ours bring. Drawn anew at each start when it is absent.",
  },
  jwtSecret: {
    type: "text",
    says: "A long random text by which another system signs the links that sign people in (`?jwt=`), for all events. An event can have its own: its field `tokenEncryptionKey`. Without either such links are refused.",
  },
  loginQrCodeSecret: {
    type: "text",
    says: "The key of the QR codes with which people sign in. Without it there are none.",
  },
  "mail.behavior": {
    type: "text",
    choices: ["SEND_TO_ALL", "SEND_TO_KORVESSA", "NO_SEND"],
    says: 'Whom e-mails reach: "SEND_TO_ALL" (the default), "SEND_TO_KORVESSA" (only the platform\'s own staff, as for a copy of real data) or "NO_SEND".',
  },
  "mail.from": {
    type: "text",
    form: MAIL_ADDRESS,
    says: "The address from which mails come. Without it no-reply at the app's host. Choose a mailbox that somebody reads: mails to wrong addresses come back there. Its domain has to allow the mail server (SPF, DKIM): see whether an invitation to an address at a big provider arrives.",
  },
  "mail.server": {
    type: "text",
    form: { pattern: /^smtps?:\/\/[^\s/]/i, says: "must begin with smtp:// or smtps://" },
    says: "The mail server, as in smtps://name:password@mail.example.com. Without it mails cannot be sent; in development they are kept as pages in the folder mails beside the store.",
  },
  "redisOplog.mutationDefaults.pushToRedis": {
    type: "boolean",
    says: "Whether writes are told to the other servers when they do not say so themselves (true).",
  },
  redisUrl: {
    type: "text",
    says: "The address of a Redis server that keeps the shared cache. Without it the store does.",
  },
  salesforce: {
    type: "object",
    says: 'What only single customers know of their Salesforce organisations: { "torvik": { "eventId": "…", "ticketType": "…", "ticketCode": "…" } }. "gavrelot" has informationObject, sessionsObject, informationRelation, portalAccountField and portalAccountColumn, "pomerath" attendeeObject, speakerObject and eventField.',
  },
  secretsKey: {
    type: "text",
    says: "A long random text: the key of the passwords and tokens in the store. Without it the installation draws one, in the file secrets.key beside the store. Keep a copy apart from the backups: without the key they hold no secrets.",
  },
  "statistics.elasticSearchURI": {
    type: "text",
    form: WEB_ADDRESS,
    says: "The address of an Elasticsearch server that computes the figures of dashboards, as in https://name:password@search.example.com. Without it the server computes them from its store.",
  },
  stopSeconds: {
    type: "number",
    says: "How long running calls and jobs may take to finish when the server stops (25).",
  },
  trustedProxies: {
    type: "number",
    says: "How many proxies stand between the clients and this server (0): their word on a client's address is believed.",
  },
  "public.addresses": {
    type: "object",
    says: 'Other addresses of outside services and of the default pictures, by name: { "support": "https://help.example.com", "images": "https://cdn.example.com/images/" }. `supportWidget` is the script of the help desk\'s chat; without it the support page opens. `pushService` is the service that brings messages to phones. `cookieTest` is the address of this server\'s cookie-test.html under a domain of its own, as in "https://app.example.net/cookie-test.html": without it the system check leaves out the cookies of other sites, on which embedded players rely. `mapsWeb` is the page that shows the way to a venue; `eventSurvey` is the survey to which administrators are invited the day after their event; `facebookSdk`, `instagramEmbed`, `twitterWidgets` and `wallsIo` are the scripts that draw posts. Imports need those of `euclidTamsel`, `experient`, `fuzion`, `impexium`, `openWater`, `scholarOne`, of `memberclicks` and `jifflenow` (as in "https://ORGANIZATION.example.com") with `jifflenowToken`, of `membersuite` with its `membersuiteImages`, and of `splashthat` with `splashthatToken` and `splashthatLogin`.',
  },
  "public.adminHost": {
    type: "text",
    form: HOST,
    says: "The address of the admin site, where it is not that of the app with `admin.` before it, as in https://admin.app.example.com.",
  },
  "public.analyticsSettings.GoogleAnalytics.fallbackEnabled": {
    type: "boolean",
    says: "Loads the analytics library for the fallback property.",
  },
  "public.analyticsSettings.GoogleAnalytics.fallbackTrackingId": {
    type: "text",
    says: "An analytics property that counts all communities too.",
  },
  "public.analyticsSettings.GoogleAnalytics.trackingId": {
    type: "text",
    says: "The installation's analytics property. Without any, nothing is counted.",
  },
  "public.analyticsSettings.GoogleTagManager.tagId": {
    type: "text",
    says: "The tag manager's container. Without it, it is not loaded.",
  },
  "public.apiKeys.salesforce.consumerKey": {
    type: "text",
    says: "The id of the connected app by which Salesforce knows this installation. Its callback is /salesforce-token at the admin site.",
  },
  "public.apiKeys.splashthat.applicationId": {
    type: "text",
    says: "The id of the application by which Splash knows this installation. Its callback is /splash-token at the admin site.",
  },
  "public.appHost": {
    type: "text",
    form: { ...HOST, pattern: /^https?:\/\/[^\s/?#@:]+(:\d+)?\/?$/i },
    says: "The address of the attendee app, as in https://app.example.com. Events have theirs below it. Without it everything leads to this machine alone.",
  },
  "public.caches": {
    type: "object",
    says: 'Other limits for single caches, by name: { "permissions": { "ttl": 5000, "size": 100 } }, in milliseconds and entries.',
  },
  "public.consentNoticeId": {
    type: "text",
    says: "By what name the consent notice's service knows this installation. Without it the error pages have no notice.",
  },
  "public.disableHypervisorApiCalls": {
    type: "boolean",
    says: "The account registry is told of no account and no event, as where there is only one installation.",
  },
  "public.disableServiceWorker": {
    type: "boolean",
    says: "Pages no longer begin without a connection, and browsers that kept them forget them with the next visit.",
  },
  "public.clusterName": {
    type: "text",
    says: 'The name of this installation among several ("dev"): the names of its search indexes begin with it.',
  },
  "public.domainStrategy": {
    type: "object",
    says: "In development, for addresses that no event has: those that contain `realEventAppHost` show the event of the host `fixedEventAppHost`, in the admin site that of `fixedAdminHost`. `forceCordova` makes any browser behave as the phone app.",
  },
  "public.emailDefaults.from": {
    type: "text",
    form: MAIL_ADDRESS,
    says: "The sender's address of new communities. Without it the address from which mails come.",
  },
  "public.emailDefaults.replyTo": {
    type: "text",
    form: MAIL_ADDRESS,
    says: "Where answers to the mails of new communities go. Without it the same address.",
  },
  "public.environment": {
    type: "text",
    choices: ["production", "staging", "development"],
    says: 'What this installation is for: "production", "staging" or "development" (the default).',
  },
  "public.facebookAppId": {
    type: "text",
    says: "The id of the application by which Facebook knows this installation, for the pages and posts that events show.",
  },
  "public.filepickerKey": {
    type: "text",
    says: "The public key of the file service, which resizes pictures. Without it they are shown as they are.",
  },
  "public.forceSSL": {
    type: "boolean",
    says: "The links to communities begin with https. Without it they do so when `appHost` does.",
  },
  "public.googleMapsKey": { type: "text", says: "The key for the map service's script." },
  "public.hypervisorApiHost": {
    type: "text",
    says: "The address of the account registry, which knows in which of several installations an account lives.",
  },
  "public.isAdmin": {
    type: "boolean",
    says: "This process serves the admin site. The variable `ROLE`, which the start command sets, holds over these flags.",
  },
  "public.isApi": {
    type: "boolean",
    says: "This process is the API server.",
  },
  "public.isApp": {
    type: "boolean",
    says: "This process serves the attendee app.",
  },
  "public.isSupervisor": {
    type: "boolean",
    says: "This process is the supervisor.",
  },
  "public.isTest": { type: "boolean", says: "An automated test drives this installation." },
  "public.jobsAppUrl": {
    type: "text",
    says: "The address of the server that takes the orders for jobs; without it each server takes its own. All servers carry out jobs and send mails, whoever has taken the order.",
  },
  "public.logging.disableAll": { type: "boolean", says: "Switches the other logging settings off." },
  "public.logging.performance": { type: "boolean", says: "Times parts of the start on the console." },
  "public.logging.redux": {
    type: "boolean",
    says: "In development the browser's console shows each change of the page's state.",
  },
  "public.monitoring.address": {
    type: "text",
    says: "Where the service collects its figures that measures how fast pages are for their readers.",
  },
  "public.monitoring.record": {
    type: "text",
    says: 'The global name by which that service\'s script finds its configuration ("monitoring").',
  },
  "public.monitoring.script": { type: "text", says: "The address of that service's script." },
  "public.monitoring.siteId": {
    type: "text",
    says: "By what name that service knows this site. Without these three nothing is measured.",
  },
  "public.packages.logs.channels": {
    type: "list",
    says: "The log channels whose debug lines are written. Without it the browser writes all in development, and nobody any elsewhere.",
  },
  "public.packages.logs.enableClientLogging": {
    type: "boolean",
    says: "What the browser writes to its console also reaches the logger.",
  },
  "public.packages.logs.env": { type: "text", says: "The name of the logging environment." },
  "public.korvessaZoomClientURL": {
    type: "text",
    form: WEB_ADDRESS,
    says: "The host of the video service's browser client, as in https://meet.example.com, where it has one for this installation.",
  },
  "public.secureZoomURLs": {
    type: "boolean",
    says: "Browsers get addresses of this server in the place of the video service's links, which let in whoever has them. Recommended.",
  },
  "public.wallsIoPartnerId": {
    type: "text",
    says: "The partner id at the service that gathers posts of many networks on a wall.",
  },
};
