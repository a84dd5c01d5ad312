/*
 * Checks which text stands for a sent campaign, how sent flags are read and queried, and how card
 * texts are cut.
 */
import { expect, test } from "vitest";
import {
  getCampaignContent,
  getModalitiesFromSentState,
  getSentStateOfModalities,
  sliceCampaignContent,
} from "./modality";

const email = { subject: "Welcome to the event", content: "<p>All about it</p>" };
const push = { subject: "Welcome", content: "It begins" };
const bulletin = { subject: "Notice", summary: "Doors open", content: "<p>Doors open at 8</p>" };

test("a sent campaign is told in its short form on cards and in full on its page", () => {
  const campaignRunLog = { sentEmailContent: email, sentPushNotificationContent: push };
  // The notification shares the push text and comes before the e-mail in the short order, whatever
  // order the caller gives.
  expect(getCampaignContent({ campaignRunLog, modalities: ["email", "notification"] })).toMatchObject(push);
  expect(getCampaignContent({ campaignRunLog })).toMatchObject({
    ...email,
    longFormSubject: email.subject,
    shortFormSubject: push.subject,
  });
});

test("a bulletin stands for the campaign wherever it was sent, and for the short form when nothing else does", () => {
  const campaignRunLog = { sentEmailContent: email, sentBulletinContent: bulletin };
  // Without push content the bulletin also fills the short form.
  expect(getCampaignContent({ campaignRunLog })).toMatchObject({
    ...bulletin,
    shortFormContent: bulletin.content,
  });
  expect(getCampaignContent({ campaignRunLog: {} }).content).toBeUndefined();
});

test("the sent state of modalities can be read and selected", () => {
  // The result follows the order of the modality table, not that of the flags.
  expect(getModalitiesFromSentState({ bulletinSent: true, emailSent: false, pushSent: true })).toEqual([
    "push",
    "bulletin",
  ]);
  expect(getSentStateOfModalities(["bulletin", "email"], true)).toEqual({
    $or: [{ bulletinSent: true }, { emailSent: true }],
  });
  // `$ne: true` also finds logs that lack the flag.
  expect(getSentStateOfModalities(["email"], false)).toEqual({ emailSent: { $ne: true } });
});

test("a card cuts long texts without leaving half a symbol", () => {
  // The symbol takes two units, so a cut at 150 keeps its first half, which must go too.
  expect(sliceCampaignContent(`${"a".repeat(149)}😀b`)).toBe(`${"a".repeat(149)}...`);
  expect(sliceCampaignContent("Short")).toBe("Short");
  expect(sliceCampaignContent()).toBe("");
});
