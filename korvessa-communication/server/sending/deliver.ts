import { getCollection } from "korvessa-platform/collection/registry";
import { atomic, noteSurely } from "korvessa-platform/collection/tables";
import { eachInBatches } from "korvessa-platform/store/batches";
import { currentStore } from "korvessa-platform/store/current";
import { othersTurn } from "korvessa-platform/turns";
import { isAlone } from "korvessa-collections/collections/meetings/reminders";
import type Campaign from "korvessa-collections/models/communication/campaign";
import type CampaignRun from "korvessa-collections/models/communication/campaign-run";
import type CampaignRunLog from "korvessa-collections/models/communication/campaign-run-log";
import type Profile from "korvessa-collections/models/people/profile";
import type User from "korvessa-collections/models/users/user";
import type { Letters, Reader } from "korvessa-communication/server/sending/letters";
import { isWanted } from "korvessa-communication/server/sending/preferences";
import { pushToAll } from "korvessa-communication/server/sending/push";
import {
  CONNECTIONS,
  hasMailServer,
  judgeMailError,
  sendMail,
} from "korvessa-communication/server/services/mail-service";
import { EMAIL_BEHAVIOR } from "korvessa-communication/src/campaign-constants";
import { setting } from "korvessa-platform/settings";
import { _console } from "korvessa-utilities/common/console";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { BULLETIN_ICON, MODALITY, type Modality } from "korvessa-utilities/constants/communication/modality";
import { TYPES } from "korvessa-utilities/constants/notifications";
import { getEmailAddress } from "korvessa-utilities/lib/accounts/users";
import { chunk, shuffle } from "korvessa-vendor/lodash";

const { COMMUNICATION_CAMPAIGN_RUN_LOGS, MEETINGS_MEMBERSHIPS, MESSAGES, NOTIFICATIONS } = COLLECTIONS_NAMES;
const { PEOPLE, PEOPLE_PROFILES, USERS } = COLLECTIONS_NAMES;
const { BULLETIN, EMAIL, NOTIFICATION, PUSH_NOTIFICATION } = MODALITY;

/** So many readers are looked after at a time. */
const AT_A_TIME = 50;

/** In milliseconds; then other campaigns get their turn. */
const LONGEST_TURN = 15_000;

export type Delivery = Readonly<{
  run: CampaignRun;
  letters: Letters;
  signal: AbortSignal;
  /** Nobody is left for later any more. */
  isLastAttempt: boolean;
  isPaused: () => boolean;
}>;

/** How far a run has come. */
export type Progress = {
  isFinished: boolean;
  isPaused: boolean;
  isAnybodyReached: boolean;
  /** Their mail servers have asked for patience. */
  isAnybodyLeftForLater: boolean;
  /** Why no mail gets out at present. */
  trouble?: unknown;
};

type LogFields = Parameters<CampaignRunLog["update"]>[0];

/** One reader's copy, and in which ways it has yet to go out. */
export class Copy {
  constructor(
    readonly reader: Reader,
    /** Absent when there is no mail for them. */
    public address: string | undefined,
    public isPushDue: boolean,
  ) {}

  /** Notes at once what has happened, so that it does not happen again after a stop. */
  note(fields: LogFields): void {
    const isDone = this.address === undefined && !this.isPushDue;
    this.reader.log.update({ ...fields, ...(isDone && { completedAt: new Date() }) });
  }
}

function findReader(log: CampaignRunLog): (Reader & Readonly<{ user: User | undefined }>) | undefined {
  const { profileId: _id, communityId } = log;
  const profile = getCollection(PEOPLE_PROFILES).findOne({ _id, communityId, removedAt: null });
  const person = profile && getCollection(PEOPLE).findOne(profile.personId, { fields: { userId: 1 } });
  if (!person) return undefined;
  const user = getCollection(USERS).findOne(person.userId, { fields: { emails: 1, isSample: 1 } });
  return { log, profile, userId: person.userId, user };
}

/** Whether the reader was taken off a private meeting after its news were written: they are told that alone. */
function isTakenOff({ notificationData: about }: Campaign, { personId }: Profile): boolean {
  const { meetingId, type } = about ?? {};
  if (!meetingId || !type?.startsWith(TYPES.MEETING_PRIVATE) || type === TYPES.MEETING_PRIVATE_CANCELED)
    return false;
  return getCollection(MEETINGS_MEMBERSHIPS).find({ meetingId, personId }).count() === 0;
}

/** Whether a reminder has waited too long: the meeting has begun, or nobody else comes to a private one any more. */
function isInVain({ subject: { data, type, company = [] } }: Letters, { personId }: Profile): boolean {
  const startsAt = memberOf(data["reminderData"], "startsAt");
  if (startsAt instanceof Date && startsAt.getTime() <= Date.now()) return true;
  return type === TYPES.MEETING_PRIVATE_REMINDER && isAlone(company, personId);
}

/** Whether the reader has opened the private conversation since: what had to wait tells them nothing new. */
function isRead({ notificationData: about }: Campaign, { personId }: Profile): boolean {
  if (about?.type !== TYPES.MESSAGE_PRIVATE) return false;
  const messages = getCollection(MESSAGES);
  const message = messages.findOne(about.messageId);
  // On a private meeting's board older answers may be folded: each is seen by itself.
  const isByItself = !message?.postId || message.forum()?.meetingId;
  const conversation = isByItself ? message : messages.findOne(message.postId);
  const readUntil = conversation?.readUntilFor(personId);
  return Boolean(readUntil && message?.createdAt && message.createdAt <= readUntil);
}

/** Whether this installation sends mails to such people. The addresses of made up ones may be somebody else's. */
function reaches(user: User | undefined, { membership }: Profile): boolean {
  const behavior = setting("mail.behavior");
  if ((user?.isSample && hasMailServer()) || behavior === EMAIL_BEHAVIOR.NO_SEND) return false;
  return behavior !== EMAIL_BEHAVIOR.SEND_TO_KORVESSA || membership.isKorvessaAdmin === true;
}

/** Puts the campaign among the reader's notifications. */
function notify(letters: Letters, reader: Reader, isBulletin: boolean): void {
  const { campaign, subject } = letters;
  const { communityId, shortFormContent: { ctaLabel, notificationIcon } = {} } = campaign;
  const icon = isBulletin ? BULLETIN_ICON : notificationIcon;
  const { subject: title, content, summary, imageUrl: image } = letters.shortFor(reader);
  getCollection(NOTIFICATIONS).insert({
    ...subject.data,
    type: subject.type,
    communityId,
    recipientPersonId: reader.profile.personId,
    navigationUrl: letters.pathFor(reader),
    campaignData: {
      campaignId: campaign._id,
      campaignRunLogId: reader.log._id,
      title,
      content: summary ? content : title,
      ...(image && { image }),
      ...(icon && { icon }),
      ...(ctaLabel && { ctaLabel }),
    },
  });
}

/**
 * Begins with one reader: what stays inside the app is done here, together with the note that it is. Answers what has
 * to leave it; nothing when that is all.
 */
function begin(letters: Letters, logId: string): Copy | undefined {
  const { campaign, subject } = letters;
  const log = getCollection(COMMUNICATION_CAMPAIGN_RUN_LOGS).findOne(logId);
  const found = log && findReader(log);
  const isLate = (profile: Profile): boolean =>
    isTakenOff(campaign, profile) ||
    isInVain(letters, profile) ||
    (log?.started === true && isRead(campaign, profile));
  if (!found || isLate(found.profile)) {
    log?.setComplete();
    return undefined;
  }
  const { user, ...reader } = found;
  const { profile } = reader;
  const goesBy = (modality: Modality): boolean => campaign.modalities.includes(modality);
  const wants = (modality: Modality): boolean => isWanted(modality, campaign, profile, subject.type);

  const address = getEmailAddress(user);
  const isMailed = goesBy(EMAIL) && wants(EMAIL);
  const isReached = address !== undefined && reaches(user, profile);
  const isPushed = goesBy(PUSH_NOTIFICATION) && wants(PUSH_NOTIFICATION);
  const isMailDue = isMailed && isReached && !log.emailSent;
  const isPushDue = isPushed && !log.pushSent && !log.pushFailed;
  const copy = new Copy(reader, isMailDue ? address : undefined, isPushDue);
  if (log.started) {
    if (!isMailDue && !isPushDue) copy.note({});
  } else {
    // Who wants no mails finds at the bell that somebody has written to them.
    const isUnmailed = goesBy(EMAIL) && !isMailed && subject.type === TYPES.MESSAGE_PRIVATE;
    const isNotified = (goesBy(NOTIFICATION) || isUnmailed) && wants(NOTIFICATION);
    const isPosted = goesBy(BULLETIN) && wants(BULLETIN);
    if (isNotified || isPosted) notify(letters, reader, isPosted);
    const short = isNotified || isPosted ? letters.shortFor(reader) : undefined;
    copy.note({
      started: true,
      ...(address && { emailAddress: address }),
      ...(goesBy(EMAIL) && !isMailed && { emailDisabled: true }),
      ...(isMailed && !isReached && { emailSkipped: true }),
      ...(isMailDue && { sentEmailContent: letters.longFor(reader) }),
      ...(goesBy(PUSH_NOTIFICATION) && !isPushed && { pushDisabled: true }),
      ...(isNotified && { notificationSent: true, sentPushNotificationContent: short }),
      ...(goesBy(BULLETIN) && !isPosted && { bulletinDisabled: true }),
      ...(isPosted && { bulletinSent: true, bulletinDelivered: true, sentBulletinContent: short }),
    });
  }
  return isMailDue || isPushDue ? copy : undefined;
}

/** Answers whether the next mail can follow. */
async function mail(
  { letters, isLastAttempt, signal }: Delivery,
  copy: Copy,
  address: string,
  progress: Progress,
): Promise<boolean> {
  try {
    await sendMail(letters.mailFor(copy.reader, address));
  } catch (error) {
    const kind = judgeMailError(error);
    if (kind === "unavailable") {
      progress.trouble = error;
      return false;
    }
    if (kind === "later" && !isLastAttempt) {
      progress.isAnybodyLeftForLater = true;
      return true;
    }
    const emailFailErrors = error instanceof Error ? error.message : String(error);
    _console.error(`No mail of the campaign ${letters.campaign._id} reaches ${address}: ${emailFailErrors}`);
    copy.address = undefined;
    await noteSurely(() => copy.note({ emailFailed: true, emailFailErrors }), signal);
    return true;
  }
  progress.isAnybodyReached = true;
  copy.address = undefined;
  await noteSurely(() => copy.note({ emailSent: true }), signal);
  return true;
}

async function mailAll(delivery: Delivery, copies: readonly Copy[], progress: Progress): Promise<void> {
  const waiting = copies.values();
  const workOff = async (): Promise<void> => {
    for (const copy of waiting) {
      if (delivery.signal.aborted) return;
      // The others go on: some mail servers take fewer connections at a time, or break single ones off.
      if (copy.address !== undefined && !(await mail(delivery, copy, copy.address, progress))) return;
    }
  };
  await Promise.all(Array.from({ length: CONNECTIONS }, workOff));
}

async function findOpenLogs({ _id: campaignRunId, communityId }: CampaignRun): Promise<readonly string[]> {
  const ids = new Set<string>();
  const open = { campaignRunId, communityId, completedAt: null };
  await eachInBatches(currentStore(), COMMUNICATION_CAMPAIGN_RUN_LOGS, open, ({ _id }) => void ids.add(_id));
  return [...ids];
}

/** Brings a run to all readers who have yet to get their copy, a few at a time and beside everybody else's work. */
export async function deliver(delivery: Delivery): Promise<Progress> {
  const { run, letters, signal, isPaused } = delivery;
  const progress: Progress = {
    isFinished: false,
    isPaused: false,
    isAnybodyReached: false,
    isAnybodyLeftForLater: false,
  };
  const end = Date.now() + LONGEST_TURN;
  // Whom the mail server never takes a mail for would else be the first each time, and keep it from all others.
  for (const ids of shuffle(chunk(await findOpenLogs(run), AT_A_TIME))) {
    progress.isPaused = isPaused();
    if (progress.isPaused || Date.now() > end) return progress;
    const copies: Copy[] = [];
    for (const id of ids) {
      copies.push(...[atomic(() => begin(letters, id), { mayRepeat: true }) ?? []].flat());
      await othersTurn();
    }
    await pushToAll(delivery, copies, progress);
    await mailAll(delivery, shuffle(copies), progress);
    signal.throwIfAborted();
    if (progress.trouble !== undefined) return progress;
  }
  progress.isFinished = !progress.isAnybodyLeftForLater;
  return progress;
}
