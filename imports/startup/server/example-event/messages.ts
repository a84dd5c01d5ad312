/*
 * Turns scripted texts into stored messages: discussions in forums, a chat, private letters and a
 * few fresh posts. Every text goes through write, and the older ones reach it by way of recall,
 * which sets their dates back. A post stands in a forum by its forumId, while an answer hangs on
 * the id that writing its parent returned, so parents are inserted first. Meetings, booth and
 * forums are only looked up here and have to exist before the call.
 */
import {
  BOOTH,
  CHAT,
  LETTERS,
  LONG_LETTER,
  OPENING,
  type Post,
  QUESTIONS,
} from "imports/startup/server/example-event/conversations";
import { ADMINISTRATOR, EXHIBITOR, MEMBER, nameOf } from "imports/startup/server/example-event/people";
import { LIVE_SESSION, OPENING_SESSION } from "imports/startup/server/example-event/programme";
import type { WriteOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FORUM_TYPES } from "korvessa-utilities/constants/messages";

const { MEETINGS, MESSAGES, MESSAGES_FORUMS, MESSAGES_STATUSES, ORGANIZATIONS_PROFILES } = COLLECTIONS_NAMES;

type People = ReadonlyMap<string, string>;

const MINUTE = 60_000;

const [member, exhibitor, administrator] = [MEMBER, EXHIBITOR, ADMINISTRATOR].map(nameOf);

/** Fills the event with what people say to each other: as much of it as such pages hold on a busy day. */
export function writeMessages(communityId: string, people: People): void {
  // Authors come in by full name, and people gives the id to store. The fields in more are spread
  // last, so they can replace those before them.
  const write = (author = "", text: string, more: object, options: WriteOptions = {}): string =>
    getCollection(MESSAGES).insert(
      { communityId, authorId: people.get(author), body: `<p>${text}</p>`, ...more },
      options,
    );
  /** What was said some minutes ago is news to nobody. */
  const recall = (minutesAgo: number, author: string | undefined, text: string, more: object): string => {
    const createdAt = new Date(Date.now() - minutesAgo * MINUTE);
    const dates = { createdAt, updatedAt: createdAt, lastActivityAt: createdAt };
    return write(author, text, { ...dates, ...more }, { skipTimestamps: true, noNotices: true });
  };
  const forumOf = (owner: object) =>
    getCollection(MESSAGES_FORUMS).findOne({ communityId, removedAt: null, ...owner })?._id;
  const ofSession = (name: string) => getCollection(MEETINGS).findOne({ communityId, name })?.forum()?._id;

  const discuss = (forumId: string | undefined, posts: readonly Post[]): void => {
    for (const [index, [author, text, ...answers]] of posts.entries()) {
      // The first post is the oldest: three posts lie 36, 24 and 12 minutes back. Answers follow
      // at steps of two minutes, so those to the first post come at 34 and 32. A sixth answer
      // would fall on the time of the next post.
      const minutesAgo = 12 * (posts.length - index);
      const parentId = recall(minutesAgo, author, text, { forumId });
      for (const [place, [other, answer]] of answers.entries())
        recall(minutesAgo - 2 * (place + 1), other, answer, { parentId });
    }
  };

  // A line that starts with "> " is the member's own, and that mark is cut off before storing.
  // Three lines with endedAgo 20 are dated 23, 22 and 21 minutes back.
  const correspond = (other: string, lines: readonly string[], endedAgo: number): void => {
    let parentId: string | undefined;
    for (const [index, line] of lines.entries()) {
      const isOwn = line.startsWith("> ");
      const [from, to] = isOwn ? [member, other] : [other, member];
      // The first line opens the private thread and names its recipient; the later ones only point
      // to it as their parent.
      const place = parentId ? { parentId } : { isPrivate: true, recipientsIds: [people.get(to ?? "")] };
      const id = recall(endedAgo + lines.length - index, from, line.slice(isOwn ? 2 : 0), place);
      parentId ??= id;
    }
    for (const name of [member, other])
      getCollection(MESSAGES_STATUSES).updateReadCount({
        messageId: parentId,
        communityId,
        personId: people.get(name ?? ""),
      });
  };

  discuss(ofSession(OPENING_SESSION), OPENING);
  const booth = getCollection(ORGANIZATIONS_PROFILES).findOne({ communityId, name: BOOTH });
  discuss(forumOf({ organizationId: booth?.organizationId }), QUESTIONS);
  // Chat lines are half a minute apart: four of them would be 2, 1.5, 1 and 0.5 minutes old.
  for (const [index, [from, line]] of CHAT.entries())
    recall((CHAT.length - index) / 2, from, line, { forumId: ofSession(LIVE_SESSION) });
  // The first letter lies longest ago: two letters get 180 and 90. The long letter after them gets
  // 20, which makes it the latest of these threads.
  for (const [index, [other, ...lines]] of LETTERS.entries())
    correspond(other, lines, 90 * (LETTERS.length - index));
  correspond(LONG_LETTER.with, LONG_LETTER.lines, 20);

  const general = { forumId: forumOf({ type: FORUM_TYPES.GENERAL }) };
  const question = write(
    member,
    "Does anybody want to share a taxi from the station tomorrow at eight?",
    general,
  );
  write(exhibitor, "I have a van with four free seats. Meet me at the clock.", { parentId: question });
  write(administrator, "The cloakroom is open until seven on all three days.", general);
  write(exhibitor, "Shall we look at your square’s drains at our booth, before lunch?", {
    isPrivate: true,
    recipientsIds: [people.get(member ?? "")],
  });
}
