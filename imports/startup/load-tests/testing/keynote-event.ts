/*
 * Prepares the example event for a test of one live session and gathers the ids that its audience
 * needs. The session isn't chosen directly: the first poll with choices leads to it, and the
 * session leads to its chat. All of this runs inside `writeEvent`, after the members are added. If
 * the poll, session, chat or question is missing, it throws instead of answering with gaps.
 */
import { writeEvent } from "imports/startup/load-tests/testing/event";
import type { Keynote } from "imports/startup/load-tests/testing/keynote-members";
import { EVENT } from "imports/startup/server/example-event/write-event";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CHAT_CONFIG } from "korvessa-utilities/constants/messages";

const { MEETINGS, MEETINGS_MEMBERSHIPS, MESSAGES_FORUMS, SURVEYS_INSTANCES } = COLLECTIONS_NAMES;

/** So many have joined the session; its page shows the first of them. */
const AUDIENCE = 200;

/**
 * Only undefined counts as missing; `what` completes the message.
 */
function existing<Value>(value: Value | undefined, what: string): Value {
  if (value === undefined) throw new Error(`The example event has no ${what}`);
  return value;
}

/** Writes the example event into a folder, with so many members, and answers what they know of its live session. */
export const writeKeynote = (folder: string, size: number): Promise<Keynote> =>
  writeEvent(folder, size, (members) => {
    const { communityId } = EVENT;
    // Sorted by position, so the poll chosen below is the same at each run over the same event.
    const polls = getCollection(SURVEYS_INSTANCES)
      .find({ communityId, entityCollectionName: MEETINGS }, { sort: { position: 1 } })
      .fetch();
    // The comparison with false also passes over a poll whose survey isn't found, since that gives
    // undefined.
    const poll = existing(
      polls.find((each) => each.getSurvey()?.isFreeTextPoll() === false),
      "poll with choices",
    );
    const meeting = existing(getCollection(MEETINGS).findOne(poll.entityId), "session with a poll");
    const meetingId = meeting._id;
    getCollection(MEETINGS).table.update({ _id: meetingId }, { $unset: { capacity: "" } });
    // The last members join, while the guests who write and vote are picked from the front of each
    // process's list.
    for (const { personId } of members.slice(-AUDIENCE))
      getCollection(MEETINGS_MEMBERSHIPS).insert({ communityId, meetingId, personId });
    const chat = existing(
      getCollection(MESSAGES_FORUMS).findOne({ communityId, meetingId, ...CHAT_CONFIG }),
      "chat in the session with the poll",
    );
    // Only the first question is used. Its name is the key under which guests send their choice
    // and find the counts in the poll's summary.
    const question = existing(poll.getSurvey()?.getAttributes()[0], "question in its poll");
    // `pollsIds` holds all polls of this session, the chosen one included, since its page
    // subscribes to each. `answers` is the count before the test, to which the votes cast are
    // added later.
    return {
      ...EVENT,
      members,
      meetingId,
      filesIds: meeting.filesIds ?? [],
      labelsIds: meeting.labelsIds ?? [],
      forumId: chat._id,
      chatId: existing(chat.getChatRootMessage(), "beginning of its chat")._id,
      pollsIds: polls.filter(({ entityId }) => entityId === meetingId).map(({ _id }) => _id),
      poll: {
        _id: poll._id,
        question: question.name ?? "",
        choices: question.getLabelSetLabelsIds(),
        answers: poll.answersCount ?? 0,
      },
    };
  });
