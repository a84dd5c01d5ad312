import type { Migration } from "korvessa-platform/store/migrations";

/**
 * Withdrawn: nothing that is stored tells a domain that an event has lost from one that its organiser took away, or from
 * another website in its mails. `update-event` sets a domain again. Stores that have taken this step still name it.
 */
export const giveDomainsBack: Migration = {
  number: 14,
  name: "give events back the domains that lay below a former host",
  run() {},
};
