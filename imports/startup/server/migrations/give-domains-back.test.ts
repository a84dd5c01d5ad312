/*
 * Fills a test store with events and with logs of the mails sent for them, hands it to the
 * migration twice in a row and then reads which events hold a domain. An event and its mails are
 * tied by `communityId`, which is the event's slug here.
 */
import "korvessa-collections/collections";
import { giveDomainsBack } from "imports/startup/server/migrations/give-domains-back";
import { settings } from "korvessa-platform/settings";
import { testStore } from "korvessa-platform/store/testing";
import { expect, onTestFinished, test } from "vitest";

test("an event gets the domain back that its last mails name, unless another one has it by now", async () => {
  // The settings are shared with whatever else runs in this process, so the former host is kept
  // and put back when the test ends, even if it fails.
  const before = settings.public["appHost"];
  Object.assign(settings.public, { appHost: "https://app.apex.example" });
  onTestFinished(() => void Object.assign(settings.public, { appHost: before }));
  const store = testStore();
  const events = store.open("communities");
  const hosts = {
    spring: ["old.apex.example", "www.apex.example"],
    autumn: ["autumn.apex.example"],
    winter: ["taken.apex.example"],
    elsewhere: ["www.other.example"],
    new: ["new.app.apex.example"],
    silent: [],
  };
  events.insert({ _id: "other", slug: "other", domain: "taken.apex.example" });
  for (const [slug, named] of Object.entries(hosts)) {
    events.insert({ _id: slug, slug });
    // The host serves as the mail's `_id`, so none may stand twice in `hosts`. An empty list, as
    // for `silent`, leaves an event without mails.
    for (const host of named) {
      const content = `<a href="https://${host}/inbox" target="_blank" style="font-family:Arial">View</a>`;
      const mail = { communityId: slug, emailSent: true, sentEmailContent: { content } };
      store.open("communication-campaignRunLogs").insert({ _id: host, ...mail });
    }
  }
  await giveDomainsBack.run(store);
  await giveDomainsBack.run(store);
  const found = events.find({ selector: { domain: { $ne: null } } });
  expect(found.map(({ slug, domain }) => [slug, domain])).toEqual([
    ["other", "taken.apex.example"],
    ["spring", "www.apex.example"],
  ]);
});
