/*
 * Draws the header of a flat thread in two forms, chosen by the level. At level 0 it names the
 * others in the conversation and counts what is unread; at other levels it shows the message's
 * author. Both forms end with the time and the controls. Author and unread count are read in one
 * tracker, and the people are then worked out from that author and the given profiles.
 */
import { Partner } from "korvessa-ui/components/messages/flat/thread/partner";
import MessageControls from "korvessa-ui/components/messages/thread/controls";
import MessageParticipant from "korvessa-ui/components/messages/thread/participant";
import { RelativeTime } from "korvessa-ui/components/messages/thread/relative-time";
import type { BoardProps, Message } from "korvessa-ui/components/messages/types";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { peopleOfMessage } from "korvessa-ui/containers/helpers/messages/people-of-message";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { compose } from "korvessa-ui/util/compose/composer";
import { uniqBy } from "korvessa-vendor/lodash";
import type { MouseEvent } from "korvessa-vendor/react";

type Profile = RecordIn<"people-profiles">;

type Props = Pick<BoardProps, "destroy" | "personId"> &
  Readonly<{
    message: Message;
    level: number;
    sentAt: Date | undefined;
    /** Those to whom the message goes. */
    profiles?: readonly Profile[] | undefined;
  }>;

/**
 * A conversation's row is itself a link. Cancelling the default keeps a click on the controls from
 * following it, and lets the row's click handler see that the event was prevented.
 */
const stay = (event: MouseEvent): void => event.preventDefault();

/** With whom a conversation is, and how much in it is new; for a single message its author. */
function FlatThreadHeader({ message, level, sentAt, destroy, personId, profiles = [] }: Props) {
  const isConversation = level === 0;
  // The author's id is a dependency beside the message's, as it can change while the message stays
  // the same. A single message asks for no count and gets 0, so it has no dot.
  const { author, unread } = useTracker(
    () => ({
      author: message.authorProfile(),
      unread: isConversation ? message.unreadCountFor(personId) : 0,
    }),
    [message._id, message.authorId, personId, isConversation],
  );
  // Who has begun the conversation belongs to it like those to whom they wrote.
  const people = isConversation ? uniqBy([...(author ? [author] : []), ...profiles], "personId") : [];
  // With author A, profiles A and B, and reader B, the people are A and B, and A is left. Somebody
  // who wrote only to themselves leaves nobody, and Partner then falls back to the author.
  const others = people.filter((profile) => profile.personId !== personId);
  return (
    <header className="message_header" role="none">
      {unread > 0 && (
        <span className="unread-dot" data-cy="unread-dot" aria-label={`${unread} unread`}>
          {unread}
        </span>
      )}
      {isConversation ? (
        <Partner message={message} personId={personId} partners={others} />
      ) : (
        <MessageParticipant profile={author} clickable isTabStop={false} />
      )}
      <aside className="message_aside" role="none" onClick={stay}>
        <RelativeTime date={sentAt} />
        <MessageControls message={message} destroy={destroy} />
      </aside>
    </header>
  );
}

export default compose(styleNames(), peopleOfMessage, currentPersonAware())(FlatThreadHeader);
