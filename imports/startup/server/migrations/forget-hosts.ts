import { registeredCollections } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { parse, stringify } from "korvessa-platform/ejson";
import { settings } from "korvessa-platform/settings";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { DocumentStore } from "korvessa-platform/store/document-store";
import type { Migration } from "korvessa-platform/store/migrations";
import { noReplyAddress } from "korvessa-utilities/common/no-reply";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { hostNameOf } from "korvessa-utilities/lib/host-name";
import { escapeRegExp, uniq, without } from "korvessa-vendor/lodash";

const { COMMUNICATION_CAMPAIGN_RUN_LOGS, COMMUNITIES } = COLLECTIONS_NAMES;

/** Takes out of all documents that match what a pattern finds in them as they are stored. */
const removeFrom = (
  store: DocumentStore,
  name: string,
  origin: RegExp,
  selector: Selector = {},
): Promise<void> =>
  eachInBatches(store, name, selector, (document) => {
    const text = stringify(document);
    const shorter = text.replace(origin, "");
    if (shorter === text) return;
    const { _id, ...$set } = Object(parse(shorter));
    store.open(name).update({ _id }, { $set });
  });

/**
 * Uploads, codes and events were stored with the host that the server had just then: for a trial "localhost". Now they
 * follow the setting. What tells the former hosts is changed last, so that a broken off migration finds them again.
 */
export const forgetHosts: Migration = {
  number: 6,
  name: "store addresses without the server's host",
  async run(store) {
    const events = store.open(COMMUNITIES).find({ selector: {} });
    const codes = events.map((event) => textOf(event, "qrCodeUrl") ?? "/");
    const addresses = ["localhost", textOf(settings.public, "appHost") ?? "/", ...codes];
    const named = addresses.flatMap((address) => (address.startsWith("/") ? [] : hostNameOf(address)));
    const hosts = uniq(named).filter((name) => name !== undefined);
    const host = `(?:${hosts.map(escapeRegExp).join("|")})(?::\\d+)?`;

    // The app shows sent mails again, with their links to its pages.
    for (const { _id: communityId, slug } of events) {
      const link = new RegExp(`(?<=href=\\\\")https?://${escapeRegExp(String(slug))}\\.${host}(?=/)`, "g");
      await removeFrom(store, COMMUNICATION_CAMPAIGN_RUN_LOGS, link, { communityId });
    }
    const madeUp = [noReplyAddress(), ...hosts.map((name) => `no-reply@${name}`)];
    // Below a former host an event may have a domain of its own.
    const present = hostNameOf(textOf(settings.public, "appHost") ?? "localhost");
    const isMadeUp = (domain: string, slug: unknown): boolean =>
      domain.endsWith(`.${present}`) || hosts.some((name) => domain === `${String(slug)}.${name}`);
    await eachInBatches(store, COMMUNITIES, {}, ({ _id, slug, domain, fromEmail, replyToEmail }) => {
      const $unset = {
        ...(typeof domain === "string" && isMadeUp(domain, slug) && { domain: "" }),
        ...(madeUp.includes(String(fromEmail)) && { fromEmail: "" }),
        ...(madeUp.includes(String(replyToEmail)) && { replyToEmail: "" }),
      };
      if (Object.keys($unset).length > 0) store.open(COMMUNITIES).update({ _id }, { $unset });
    });
    const names = registeredCollections().flatMap(({ _name }) => _name ?? []);
    for (const name of [...without(names, COMMUNITIES), COMMUNITIES])
      await removeFrom(store, name, new RegExp(`https?://${host}(?=/(?:uploads|qr-codes)/)`, "g"));
  },
};
