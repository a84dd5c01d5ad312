import { OWN_DOMAINS_KEPT } from "imports/startup/server/migrations/forget-hosts";
import { isFields } from "korvessa-platform/ejson";
import { settings } from "korvessa-platform/settings";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { hostNameOf } from "korvessa-utilities/lib/host-name";

const { COMMUNICATION_CAMPAIGN_RUN_LOGS, COMMUNITIES } = COLLECTIONS_NAMES;

/** The button of a mail, as it was kept when links still had their host. */
const BUTTON = /href="https?:\/\/([^/":]+)[^"]*" target="_blank" style="font-family:/;

/**
 * When links were freed of this server's former hosts, events also lost domains of their own that lay below one. It was
 * above the present host, and the last mail that was sent before still names the domain.
 */
export const giveDomainsBack: Migration = {
  number: 14,
  name: "give events back the domains that lay below a former host",
  async run(store) {
    if (store.mark(OWN_DOMAINS_KEPT)) return;
    const present = hostNameOf(textOf(settings.public, "appHost") ?? "localhost") ?? "";
    const parents = present.split(".").slice(1);
    // A server's host that was above the present one had two parts at least.
    if (parents.length < 2) return;
    const table = store.open(COMMUNITIES);
    const without = table.find({ selector: { domain: null, removedAt: null } });
    const last = new Map<string, string>();
    const mails = { communityId: { $in: without.map(({ _id }) => _id) }, emailSent: true };
    await eachInBatches(
      store,
      COMMUNICATION_CAMPAIGN_RUN_LOGS,
      mails,
      ({ communityId, sentEmailContent }) => {
        const content = isFields(sentEmailContent) ? textOf(sentEmailContent, "content") : undefined;
        const host = BUTTON.exec(content ?? "")?.[1];
        if (host) last.set(String(communityId), host);
      },
    );
    for (const { _id, slug } of without) {
      const domain = last.get(_id);
      // What this server had made up itself is gone for good.
      const isOwn =
        domain !== present && !domain?.endsWith(`.${present}`) && !domain?.startsWith(`${String(slug)}.`);
      if (!isOwn || !domain?.endsWith(`.${parents.join(".")}`)) continue;
      if (table.count({ selector: { domain, removedAt: null } }) === 0)
        table.update({ _id }, { $set: { domain } });
    }
  },
};
