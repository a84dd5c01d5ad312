import { isKeptFrom } from "korvessa-api/utils/access/kept-for-owner";
import { getCollection } from "korvessa-platform/collection/registry";
import { noteSurely } from "korvessa-platform/collection/tables";
import type { Copy, Delivery, Progress } from "korvessa-communication/server/sending/deliver";
import type { Content } from "korvessa-communication/server/sending/letters";
import { findPushService, type PushMessage } from "korvessa-communication/server/services/push-service";
import { _console } from "korvessa-utilities/common/console";
import stripHtml from "korvessa-utilities/common/strip-html";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { hostNameOf } from "korvessa-utilities/lib/host-name";

type Group = Readonly<{
  message: Omit<PushMessage, "playerIds" | "key">;
  content: Content;
  playerIds: string[];
  copies: Copy[];
}>;

/**
 * The readers' phones, as registered where the app belongs: with the community itself, or the account's container. Those
 * on which somebody has signed in for the event alone are registered there.
 */
function findPlayerIds({ reader }: Copy, communityId: string): readonly string[] {
  const { personId, eventPlayerIds = [], communityId: eventId } = reader.profile;
  // The phones may be a stranger's, who has signed up with the reader's address.
  if (isKeptFrom(reader.userId, eventId, () => undefined)) return eventPlayerIds;
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  const inApp = profiles.findOne({ personId, communityId, removedAt: null }, { fields: { playerIds: 1 } });
  return [...(inApp?.playerIds ?? []), ...eventPlayerIds];
}

/** Readers who get the same text and link are reached by one message. */
function groupByMessage({ letters }: Delivery, copies: readonly Copy[]): Group[] {
  const { appId, apiKey, communityId } = letters.community.getPushNotificationSettings();
  const scope = letters.community.getScope();
  const host = hostNameOf(letters.community.appHost());
  const groups = new Map<string, Group>();
  for (const copy of copies) {
    const playerIds = communityId && appId && apiKey ? findPlayerIds(copy, communityId) : [];
    if (playerIds.length === 0 || !appId || !apiKey) {
      copy.isPushDue = false;
      copy.note({});
      continue;
    }
    const content = letters.shortFor(copy.reader);
    const { subject, imageUrl } = content;
    const url = letters.addressFor(copy.reader);
    const text = JSON.stringify([content, url]);
    const message = {
      app: { appId, apiKey },
      subject,
      content: stripHtml(content.content),
      url,
      // A phone app opens every page of a scope by itself, and has none of others' sites.
      scope: hostNameOf(url) === host ? scope : undefined,
      imageUrl: imageUrl && new URL(imageUrl, letters.community.appHost()).href,
    };
    const group = groups.get(text) ?? { message, content, playerIds: [], copies: [] };
    group.playerIds.push(...playerIds);
    group.copies.push(copy);
    groups.set(text, group);
  }
  return [...groups.values()];
}

/**
 * Only the same readers together are the same message: a service that has taken one whose answer was lost would else
 * leave out those who have joined them since.
 */
const keyOf = (copies: readonly Copy[]): string => copies.map(({ reader }) => reader.log._id).join(" ");

/** Sends the copies that go to phones. What the service does not take is tried again with the next attempt. */
export async function pushToAll(delivery: Delivery, all: readonly Copy[], progress: Progress): Promise<void> {
  const copies = all.filter(({ isPushDue }) => isPushDue);
  const service = findPushService();
  const settle = (done: readonly Copy[], fields: Parameters<Copy["note"]>[0]): Promise<void> =>
    noteSurely(() => {
      for (const copy of done) {
        copy.isPushDue = false;
        copy.note(fields);
      }
    }, delivery.signal);
  if (!service) {
    await settle(copies, {});
    return;
  }
  for (const { message, content, playerIds, copies: group } of groupByMessage(delivery, copies)) {
    try {
      const id = await service.send({ ...message, playerIds, key: keyOf(group) });
      if (id === undefined) {
        await settle(group, { pushFailed: true });
        continue;
      }
      delivery.run.addPushNotificationId(id);
      await settle(group, { pushSent: true, sentPushNotificationContent: content });
      progress.isAnybodyReached = true;
    } catch (error) {
      _console.error(`The campaign ${delivery.letters.campaign._id} does not reach phones:`, error);
      for (const { reader } of group) reader.log.addError("push", error, false);
      if (delivery.isLastAttempt) await settle(group, { pushFailed: true });
      else progress.isAnybodyLeftForLater = true;
    }
  }
}
