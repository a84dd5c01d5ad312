/*
 * Puts both account notices into the outbox and reads what a local SMTP server gets from them: one
 * mail each, answers directed to the organisers, and a sign-in token in the owner's mail alone.
 * The server has to run first, because its address goes into the global settings.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { outbox } from "korvessa-platform/jobs/outbox";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { ADDRESS_NOTICE } from "korvessa-collections/collections/users/address-notice";
import { OWNER_NOTICE } from "korvessa-collections/collections/users/owner";
import "korvessa-communication/server";
import { TestAudience } from "korvessa-communication/testing/audience";
import { afterAll, beforeAll, expect, test, vi } from "vitest";

/**
 * Hoisted code runs before the static imports, so the settings are there when the imported modules
 * load.
 */
const smtp = await vi.hoisted(async () => {
  const { SmtpServer } = await import("korvessa-communication/testing/smtp-server");
  const server = await SmtpServer.start();
  const mail = { server: server.address, from: "hello@korvessa.example" };
  globalThis.korvessaSettings = { mail, public: { appHost: "https://app.example" } };
  return server;
});
beforeAll(() => {
  testStore();
  outbox.start();
});
afterAll(async () => {
  await outbox.stop();
  smtp.close();
});

test("who was robbed of their account, or has to come in anew, writes back to the organisers", async () => {
  const audience = new TestAudience();
  const { communityId } = audience;
  const { userId, address } = audience.addReader("Ann");
  const replyToEmail = "team@spring.example";
  getCollection("communities").table.update({ _id: communityId }, { $set: { replyToEmail } });
  outbox.add(ADDRESS_NOTICE, { userId, communityId, address: "old@readers.example" }, { isAwaited: false });
  outbox.add(OWNER_NOTICE, { userId, communityId }, { isAwaited: false });
  // The outbox works in the background, so this is repeated until it holds. The whole map is
  // compared: a mail to a third address would keep it from passing.
  await vi.waitFor(() =>
    expect(smtp.countByRecipient()).toEqual(
      new Map([
        ["old@readers.example", 1],
        [address, 1],
      ]),
    ),
  );
  // The two mails may arrive in either order, so each is looked up by its recipient.
  const [robbed, owner] = ["old@readers.example", address].map((to) =>
    smtp.mails.find((mail) => mail.to === to),
  );
  for (const mail of [robbed, owner]) expect(mail?.source).toMatch(`Reply-To: ${replyToEmail}`);
  expect(robbed?.text).not.toContain("authToken");
  expect(owner?.text).toMatch(/https?:\/\/spring\.example\/\?authToken=/);
});
