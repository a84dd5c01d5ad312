import { exampleHosts } from "imports/startup/server/example-event/example-hosts";

/** The example event on a server that a client's test starts as a process. Modules read the settings while they load. */
const hosts = { appHost: "http://localhost:3000", adminHost: "http://localhost:3001" };
globalThis.korvessaSettings = {
  public: { environment: "development", isApp: true, ...hosts, domainStrategy: exampleHosts(hosts) },
};
await import("imports/api/testing/serve-example");
