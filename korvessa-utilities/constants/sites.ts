import { table } from "./table";

/** The two sites of a community. A website's host has the community's name with the suffix as first label. */
export const SITES = table({
  EVENT_APP: { type: "EVENT_APP", name: "Event App" },
  WEBSITE: { type: "WEBSITE", name: "Website", subdomainSuffix: "-website" },
});
