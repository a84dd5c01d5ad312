import { readFileSync } from "node:fs";
import { readAddress } from "imports/manage/administrators";
import { openStoredData } from "imports/manage/data";
import { findEvent } from "imports/manage/find-event";
import type Community from "korvessa-collections/models/communities/community";
import { hasMailServer } from "korvessa-communication/server/services/mail-service";
import { paragraph, signInButton } from "korvessa-communication/server/setup/system-templates";
import createUserCampaign from "korvessa-communication/utilities/create-user-campaign";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { AUTH_LINK_TARGETS } from "korvessa-utilities/constants/communication/auth-link-targets";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import { MESSAGE_CATEGORY } from "korvessa-utilities/constants/communication/message-category";
import { MODALITY } from "korvessa-utilities/constants/communication/modality";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import type { CommandType } from "korvessa-vendor/commander";
import { encode } from "korvessa-vendor/html-entities";
import { without } from "korvessa-vendor/lodash";

const { COMMUNICATION_CAMPAIGNS, COMMUNICATION_CONTENT_LAYOUTS, PEOPLE, PEOPLE_PROFILES, USERS } =
  COLLECTIONS_NAMES;

/** The name of the campaigns by which it is known who has been invited. */
const INVITATION = "Invitation";

const SUBJECT = "You are invited to {{ community_name }}";
const TEXT =
  "Your place at {{ community_name }} is ready. The button opens it on your computer or phone. It works for two weeks, without a password.";

const campaigns = () => getCollection(COMMUNICATION_CAMPAIGNS);

/** The users behind the event's members, as far as a mail can reach them. */
function findMembers(communityId: string): string[] {
  const profiles = getCollection(PEOPLE_PROFILES).table.find({
    selector: { communityId, removedAt: null },
    fields: { personId: 1 },
  });
  const _id = { $in: profiles.map(({ personId }) => personId) };
  const people = getCollection(PEOPLE).table.find({ selector: { _id }, fields: { userId: 1 } });
  const users = getCollection(USERS).find(
    { _id: { $in: people.map(({ userId }) => userId) } },
    { fields: { emails: 1 } },
  );
  return users.fetch().flatMap((user) => (user.emails?.[0]?.address ? [user._id] : []));
}

/** Who has an invitation, or is about to get it. */
const findInvited = (communityId: string): string[] =>
  campaigns()
    .find({
      communityId,
      name: INVITATION,
      status: { $nin: [CAMPAIGN_STATUS.TEMPLATE, CAMPAIGN_STATUS.FAILED] },
    })
    .fetch()
    .flatMap(({ audienceList }) => audienceList ?? []);

function findAddressed({ _id: communityId, accountId }: Community, addresses: readonly string[]): string[] {
  const members = new Set(findMembers(communityId));
  return addresses.map((address) => {
    const user = getCollection(USERS).findOneByEmail(readAddress(address), accountId);
    if (!user || !members.has(user._id)) throw new Error(`Nobody in the event has the address ${address}`);
    return user._id;
  });
}

type Letter = Readonly<{ subject: string; text: string }>;

/** Keeps the letter as the event's own template, and has it sent. */
function send(communityId: string, { subject, text }: Letter, audienceList: readonly string[]): void {
  const paragraphs = text.trim().split(/\n\s*\n/);
  const button = signInButton(AUTH_LINK_TARGETS.APP_HOST, "Open {{ community_name }}");
  const layout = getCollection(COMMUNICATION_CONTENT_LAYOUTS).findOne({ communityId });
  const longFormContent = {
    subject,
    content: `${paragraphs.map((part) => paragraph(encode(part).replaceAll("\n", "<br/>"))).join("")}${button}`,
  };
  const template = { communityId, name: INVITATION, status: CAMPAIGN_STATUS.TEMPLATE };
  atomic(() => {
    const present = campaigns().findOne(template);
    if (present) campaigns().update({ _id: present._id, communityId }, { $set: { longFormContent } });
    const campaignTemplateId =
      present?._id ??
      campaigns().insert({
        ...template,
        longFormContent,
        contentLayoutId: layout?._id,
        messageCategory: MESSAGE_CATEGORY.MESSAGE_FROM_EVENT_PRODUCER,
        modalities: [MODALITY.EMAIL],
      });
    createUserCampaign({ communityId, campaignTemplateId, audienceList });
  });
}

type Options = Readonly<{ to?: readonly string[]; all?: boolean; subject: string; text?: string }>;

export function invite(program: CommandType): void {
  program
    .command("invite")
    .description("writes to the event's members who have no invitation yet, with a link that signs them in")
    .argument("<event>", "its slug, domain or id")
    .option("--to <address...>", "writes to these members alone, also when they have one")
    .option("--all", "writes to all members, also when they have an invitation: news, for example")
    .option("--subject <text>", "the mail's subject", SUBJECT)
    .option("--text <file>", "a file with the mail's own text; an empty line begins a paragraph")
    .action(async (named: string, { to, all, subject, text }: Options) => {
      const letter = { subject, text: text === undefined ? TEXT : readFileSync(text, "utf8") };
      if (!isDevelopment() && !hasMailServer())
        throw new Error("No mail can be sent: the setting mail.server names no mail server.");
      await openStoredData();
      const event = findEvent(named);
      if (!event.hasLaunched)
        throw new Error(`${named} is not open yet: open it with "update-event ${named} --launch" first.`);
      const users = to
        ? findAddressed(event, to)
        : without(findMembers(event._id), ...(all ? [] : findInvited(event._id)));
      if (users.length > 0) send(event._id, letter, users);
      console.log(
        users.length > 0
          ? `${users.length} invited. The servers send the mails as long as they run.`
          : "Everybody who has an e-mail address has an invitation already.",
      );
    });
}
