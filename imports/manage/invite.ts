/*
 * Adds the "invite" command, which has a sign-in mail sent to members of an event. The action
 * checks the letter, the mail server and the event, chooses the readers, and hands them to send,
 * which stores the letter as a template and creates a campaign from it. Nothing is mailed here:
 * the servers do that later. Who has been invited is not kept on the members but worked out at
 * each call from earlier campaigns, their runs and the logs of single copies. The name in
 * INVITATION ties all of these together, so changing it would make everybody look uninvited.
 */
import { readAddress } from "imports/manage/administrators";
import { openStoredData } from "imports/manage/data";
import { findEvent } from "imports/manage/find-event";
import { type Letter, readLetter } from "imports/manage/letter";
import type Campaign from "korvessa-collections/models/communication/campaign";
import type Community from "korvessa-collections/models/communities/community";
import { IN_A_NOTICE } from "korvessa-communication/server/sending/personal-links";
import { isWanted } from "korvessa-communication/server/sending/preferences";
import { findMailTrouble, hasMailServer } from "korvessa-communication/server/services/mail-service";
import { paragraph, signInButton } from "korvessa-communication/server/setup/system-templates";
import createUserCampaign from "korvessa-communication/utilities/create-user-campaign";
import { openLoginTokens } from "korvessa-platform/accounts/login-tokens";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { AUTH_LINK_TARGETS } from "korvessa-utilities/constants/communication/auth-link-targets";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import { MESSAGE_CATEGORY } from "korvessa-utilities/constants/communication/message-category";
import { MODALITY } from "korvessa-utilities/constants/communication/modality";
import { TYPES } from "korvessa-utilities/constants/notifications";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import type { CommandType } from "korvessa-vendor/commander";
import { encode } from "korvessa-vendor/html-entities";
import { partition, sumBy, uniq } from "korvessa-vendor/lodash";

const {
  COMMUNICATION_CAMPAIGN_RUN_LOGS,
  COMMUNICATION_CAMPAIGN_RUNS,
  COMMUNICATION_CAMPAIGNS,
  COMMUNICATION_CONTENT_LAYOUTS,
  PEOPLE,
  PEOPLE_PROFILES,
  USERS,
} = COLLECTIONS_NAMES;

/** The name of the campaigns by which it is known who has been invited. */
const INVITATION = "Invitation";

const SUBJECT = "You are invited to {{ community_name }}";
const TEXT =
  "Your place at {{ community_name }} is ready. The button opens it on your computer or phone. It works for two weeks, without a password.";

const campaigns = () => getCollection(COMMUNICATION_CAMPAIGNS);

/** As what the event writes to its members, and to those alone who were named: somebody has asked for that mail. */
const NEWS = { messageCategory: MESSAGE_CATEGORY.MESSAGE_FROM_EVENT_PRODUCER };
/**
 * Goes with --to. The wish in wantsMails is worked out for NEWS, so it is not asked about when
 * this category is used.
 */
const ASKED_FOR = { messageCategory: MESSAGE_CATEGORY.AUTH_LINK_MESSAGE };

/**
 * Campaigns list their readers by userId, while the logs of copies know them by profileId, so a
 * member carries both.
 */
type Member = Readonly<{
  userId: string;
  profileId: string;
  address: string;
  hasCome: boolean;
  wantsMails: boolean;
}>;

/** The event's members, as far as they have an address. */
function findMembers(communityId: string): Member[] {
  // The address is on the user, two steps away from the profile: profile to person, then person to
  // user. Each map below is keyed by the id that the next query returns, so that the profile is at
  // hand again at the end.
  const profiles = getCollection(PEOPLE_PROFILES)
    .find({ communityId, removedAt: null }, { fields: { personId: 1, membership: 1 } })
    .fetch();
  const ofPeople = new Map(profiles.map((profile) => [profile.personId, profile]));
  const people = getCollection(PEOPLE).table.find({
    selector: { _id: { $in: [...ofPeople.keys()] } },
    fields: { userId: 1 },
  });
  // People without a user share the key undefined, which no user's id matches, so they drop out.
  const ofUsers = new Map(people.map(({ _id, userId }) => [userId, ofPeople.get(_id)]));
  const users = getCollection(USERS).find({ _id: { $in: [...ofUsers.keys()] } }, { fields: { emails: 1 } });
  return users.fetch().flatMap(({ _id: userId, emails }) => {
    // Only a user's first address counts; a user without one is passed over and cannot be invited.
    const [profile, address] = [ofUsers.get(userId), emails?.[0]?.address];
    if (!profile || !address) return [];
    // Programs that scan mails open their links as well, and press nothing there.
    const hasCome = profile.membership.firstRegisteredAt !== undefined;
    const wantsMails = isWanted(MODALITY.EMAIL, NEWS, profile, TYPES.CAMPAIGN);
    return { userId, profileId: profile._id, address, hasCome, wantsMails };
  });
}

/** The last invitation of each user, those that wait to be sent included. */
function findInvitations(communityId: string): ReadonlyMap<string, Campaign> {
  // The template has the same name as the campaigns, but nobody was written to with it, so it must
  // not count as an invitation.
  const sent = { communityId, name: INVITATION, status: { $ne: CAMPAIGN_STATUS.TEMPLATE } };
  // The order matters: a Map keeps the last value set for a key. With the oldest campaign first,
  // somebody who is in two of them ends up with the newer one.
  const all = campaigns()
    .find(sent, { sort: { createdAt: 1 } })
    .fetch();
  return new Map(
    all.flatMap((campaign) => (campaign.audienceList ?? []).map((userId) => [userId, campaign])),
  );
}

/** What has become of each copy of invitations, by their campaign and reader. */
function findCopies(invitations: ReadonlyMap<string, Campaign>, communityId: string) {
  const campaignId = { $in: uniq([...invitations.values()].map(({ _id }) => _id)) };
  const runs = getCollection(COMMUNICATION_CAMPAIGN_RUNS).find({ communityId, campaignId }).fetch();
  // A copy's log names its run and not its campaign, so this map leads back from the one to the
  // other.
  const campaignsIds = new Map(runs.map((run) => [run._id, run.campaignId]));
  const fields = {
    profileId: 1,
    campaignRunId: 1,
    completedAt: 1,
    started: 1,
    emailAddress: 1,
    emailSent: 1,
    emailFailed: 1,
    emailFailErrors: 1,
    emailDisabled: 1,
  } as const;
  const copies = getCollection(COMMUNICATION_CAMPAIGN_RUN_LOGS)
    .find({ communityId, campaignRunId: { $in: [...campaignsIds.keys()] } }, { fields })
    .fetch();
  // The key has to be built just as findUninvited builds it: campaign id, a space, profile id.
  return new Map(copies.map((copy) => [`${campaignsIds.get(copy.campaignRunId)} ${copy.profileId}`, copy]));
}

const WEEK = 7 * 24 * 60 * 60 * 1000;

/** Until when an invitation has to work: in the last week before an event, until it begins. */
function neededUntil({ startsAt }: Community): number {
  // An event without a start counts as starting in 1970, so the result is the present moment.
  const [now, start] = [Date.now(), new Date(startsAt ?? 0).getTime()];
  // For an event in three days the link has to last these three days; for one in ten days, or one
  // that has begun, it only has to work now.
  return start < now + WEEK ? Math.max(now, start) : now;
}

/** Whether the link of an invitation ends too early, or has ended: its reader has had another address since. */
function hasEnded(sentAt: Date, until: number, userId: string, realm: string): boolean {
  // One link that is left is enough, hence the limit. Sessions are kept among the same tokens and
  // would otherwise pass for links.
  const links = { selector: { userId, realm, isSession: false }, limit: 1 };
  // The first test looks ahead: with an event in three days, a link that has two days left counts
  // as ended already. The second finds links that are gone before their time.
  return sentAt.getTime() + IN_A_NOTICE < until || openLoginTokens().count(links) === 0;
}

/** Who has no invitation that works, and whom none can reach before their address is corrected. */
function findUninvited(event: Community): Readonly<{ members: Member[]; unreachable: string[] }> {
  const communityId = event._id;
  const until = neededUntil(event);
  const invitations = findInvitations(communityId);
  const copies = findCopies(invitations, communityId);
  const members: Member[] = [];
  const unreachable: string[] = [];
  for (const member of findMembers(communityId)) {
    const { userId, profileId, address, hasCome } = member;
    const invitation = invitations.get(userId);
    // Without an invitation the key begins with "undefined", which fits no copy, so copy is
    // undefined too and the tests below hold without further checks.
    const copy = copies.get(`${invitation?._id} ${profileId}`);
    // A campaign can fail after some of its mails have gone out. Those who got theirs are not
    // written to again for that.
    const isGivenUp = invitation?.status === CAMPAIGN_STATUS.FAILED && !copy?.emailSent;
    // It opens the event to whoever reads the mails of the address to which it went.
    const hasOtherAddress = copy?.started && copy.emailAddress?.toLowerCase() !== address.toLowerCase();
    // Only a copy that was sent and completed can be dead. One that still waits is not, so calling
    // the command twice in a row does not invite anybody twice.
    const isDead =
      copy?.emailSent && copy.completedAt && hasEnded(copy.completedAt, until, userId, communityId);
    // Whoever has come needs no new link merely because the old one has ended.
    const isShutOut = !hasCome && (isDead || copy?.emailDisabled);
    if (!invitation || isGivenUp || hasOtherAddress || isShutOut) members.push(member);
    else if (copy?.emailFailed) unreachable.push(`  ${address}: ${copy.emailFailErrors}`);
  }
  return { members, unreachable };
}

const describeUnreachable = (addresses: readonly string[]): string =>
  `These have none, since it was refused for good:
${addresses.join("\n")}
Correct the addresses in your list and import it again, with the ids of the people: "invite" writes to them then.
Where an address is right, --to tries it once more.`;

const describeUnwilling = (members: readonly Member[]): string =>
  `These want no e-mails, and get none:
${members.map(({ address }) => `  ${address}`).join("\n")}
Tell them in another way, or name them with --to: then they get this one.`;

function findAddressed({ _id: communityId, accountId }: Community, addresses: readonly string[]): Member[] {
  const members = new Map(findMembers(communityId).map((member) => [member.userId, member]));
  // One unknown address ends the command before anything is sent, so the others named with it get
  // no mail either.
  return addresses.map((address) => {
    const user = getCollection(USERS).findOneByEmail(readAddress(address), accountId);
    const member = user && members.get(user._id);
    if (!member) throw new Error(`Nobody in the event has the address ${address}`);
    return member;
  });
}

type Category = Pick<Campaign, "messageCategory">;

/** Keeps the letter as the event's own template, and has it sent. */
function send(
  communityId: string,
  { subject, text }: Letter,
  category: Category,
  members: readonly Member[],
): void {
  // Empty lines part the paragraphs, and single line breaks stay within them: "Hi\nAda\n\nBye"
  // gives two, the first as "Hi<br/>Ada". The text is encoded before the breaks are put in, or
  // they would be encoded as well.
  const paragraphs = text.trim().split(/\n\s*\n/);
  const button = signInButton(AUTH_LINK_TARGETS.APP_HOST, "Open {{ community_name }}");
  const layout = getCollection(COMMUNICATION_CONTENT_LAYOUTS).findOne({ communityId });
  const longFormContent = {
    subject,
    content: `${paragraphs.map((part) => paragraph(encode(part).replaceAll("\n", "<br/>"))).join("")}${button}`,
  };
  // Serves both to find the template and to insert it, so an event keeps one and reuses it.
  const template = { communityId, name: INVITATION, status: CAMPAIGN_STATUS.TEMPLATE };
  const audienceList = members.map(({ userId }) => userId);
  // The campaign is made from the stored template, so both steps belong together: another letter
  // must not replace this one in between.
  atomic(() => {
    const present = campaigns().findOne(template);
    // Only the letter and its category are replaced. The layout and the modalities stay as they
    // were when the template was first inserted.
    if (present)
      campaigns().update({ _id: present._id, communityId }, { $set: { longFormContent, ...category } });
    const campaignTemplateId =
      present?._id ??
      campaigns().insert({
        ...template,
        longFormContent,
        contentLayoutId: layout?._id,
        ...category,
        modalities: [MODALITY.EMAIL],
      });
    createUserCampaign({ communityId, campaignTemplateId, audienceList });
  });
}

/** How many mails have yet to go out, where something keeps them all back. */
function describeWaiting(communityId: string, trouble: string | undefined): string | undefined {
  const status = { $in: [CAMPAIGN_STATUS.QUEUED, CAMPAIGN_STATUS.SENDING] };
  const waiting = campaigns().find({ communityId, name: INVITATION, status }).fetch();
  // Trouble with the mail server itself is named before what a single campaign has noted as its
  // failure.
  const reason = trouble ?? waiting.find(({ failure }) => failure)?.failure;
  if (!reason || waiting.length === 0) return undefined;
  const campaignId = { $in: waiting.map(({ _id }) => _id) };
  const runs = getCollection(COMMUNICATION_CAMPAIGN_RUNS).find({ communityId, campaignId });
  const campaignRunId = { $in: runs.map(({ _id }) => _id) };
  const done = getCollection(COMMUNICATION_CAMPAIGN_RUN_LOGS)
    .find({ communityId, campaignRunId, completedAt: { $ne: null } })
    .count();
  // Campaigns count their readers, logs the copies that are done: with 30 and 20 readers and 12
  // completed copies, 38 mails still wait.
  const count = sumBy(waiting, ({ audienceList = [] }) => audienceList.length) - done;
  return `${count} mails still wait, since the mail server takes none: ${reason}
The servers go on trying for three hours, at a limit for three days. Whom they have not reached by then, "invite" writes to once more.`;
}

type Options = Readonly<{ to?: readonly string[]; all?: boolean; subject: string; text?: string }>;

export function invite(program: CommandType): void {
  program
    .command("invite")
    .description(
      "writes to members who have no invitation yet, or have not come and their link has ended, with a link that signs them in",
    )
    .argument("<event>", "its slug, domain or id")
    .option("--to <address...>", "writes to these members alone, also when they have one")
    .option("--all", "writes to all members, also when they have an invitation: news, for example")
    .option("--subject <text>", "the mail's subject", SUBJECT)
    .option("--text <file>", "a file with the mail's own text; an empty line begins a paragraph")
    .action(async (named: string, { to, all, subject, text }: Options) => {
      // The letter and the mail server are checked before the stored data is opened, so a mistake
      // there ends the command early.
      const letter = readLetter(subject, text, TEXT);
      if (!isDevelopment() && !hasMailServer())
        throw new Error("No mail can be sent: the setting mail.server names no mail server.");
      await openStoredData();
      const event = findEvent(named);
      if (!event.hasLaunched)
        throw new Error(`${named} is not open yet: open it with "update-event ${named} --launch" first.`);
      // An event without an end is never over.
      if (!to && !all && event.endsAt && event.endsAt < new Date())
        throw new Error(
          `"${event.name}" is over, and nobody new is invited to it. --all and --to go on writing to its members.`,
        );
      // Worked out with --all too, since the answer then also names those whom no mail reaches.
      const { members: uninvited, unreachable } = findUninvited(event);
      // With both options given, --to wins over --all.
      const meant = to ? findAddressed(event, to) : all ? findMembers(event._id) : uninvited;
      // Members named by --to are not asked whether they want mails. Otherwise partition puts
      // those who do first and the unwilling second.
      const [members, unwilling] = to ? [meant, []] : partition(meant, "wantsMails");
      // With nobody to write to, the stored letter stays as it was and no campaign is made.
      if (members.length > 0) send(event._id, letter, to ? ASKED_FOR : NEWS, members);
      // Put together after sending, so that the count of waiting mails can include those just
      // added. Parts that do not apply are undefined and leave no empty line.
      const answer = [
        members.length > 0
          ? `${members.length} ${all ? "written to" : "invited"}. The servers send the mails as long as they run.`
          : "Everybody whom a mail can reach has an invitation already.",
        describeWaiting(event._id, await findMailTrouble()),
        unwilling.length > 0 ? describeUnwilling(unwilling) : undefined,
        unreachable.length > 0 && !to ? describeUnreachable(unreachable) : undefined,
      ];
      console.log(answer.filter((part) => part !== undefined).join("\n"));
    });
}
