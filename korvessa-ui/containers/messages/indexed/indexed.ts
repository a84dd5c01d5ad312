import Message from "korvessa-collections/models/messages/message";
import { IndexedMessages as IndexedLayout } from "korvessa-ui/components/messages/indexed";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { withDeviceData } from "korvessa-ui/composers/with-device-data/with-device-data";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { withoutProps } from "korvessa-ui/containers/helpers/kept-props";
import forumsOfCommunity from "korvessa-ui/containers/helpers/messages/forums/by-current-community-data";
import { browserHistory } from "korvessa-ui/router/history";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { textOf } from "korvessa-utilities/common/operation";
import { stepToHash, stringToObject, updateHash } from "korvessa-utilities/common/url/query-string-helper";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FORUM_TYPES } from "korvessa-utilities/constants/messages";
import { useEffect, useState } from "korvessa-vendor/react";

type Index = Readonly<{
  communityId?: string | null | undefined;
  personId?: string | null | undefined;
  forums?: readonly RecordIn<"messages-forums">[];
  messageId?: string | undefined;
  /** Its address names the open thread. */
  isSystemPage?: boolean | undefined;
  isMobile?: boolean | undefined;
}>;

/** It gets its id when it is sent, and answers nothing. */
function beginThread({ _id: forumId, communityId }: RecordIn<"messages-forums">, authorId: string): Message {
  const counts = { messagesCount: 0, totalMessagesCount: 1, likedCount: 0 };
  const fields = { communityId, authorId, forumId, body: "", createdAt: new Date(), ...counts };
  const thread = new Message({ ...fields, collectionName: COLLECTIONS_NAMES.MESSAGES });
  return Object.assign(thread, { parentId: null });
}

/** Links may open another thread of the page that is there. The store does not tell: it has the page drawn as it is. */
function followAddress(open: (messageId: string | undefined) => void): () => void {
  const { pathname } = window.location;
  return browserHistory.listen(({ location }) => {
    if (location.pathname === pathname) open(textOf(stringToObject(location.hash), "messageId"));
  });
}

/** Lets members choose a thread among those of the community, search for one, and begin another. */
export const indexedData = compose(
  currentPersonAware(),
  forumsOfCommunity({ filter: { type: FORUM_TYPES.GENERAL } }),
  withDeviceData({ name: "IndexedMessages" }),
  adds("withThreads", (props: Index) => {
    const { isSystemPage = false, isMobile = false, forums: [forum] = [] } = props;
    const [chosenId, setMessageId] = useState(props.messageId);
    useEffect(() => (isSystemPage ? followAddress(setMessageId) : undefined), [isSystemPage]);
    const [newMessage, setNewMessage] = useState<Message>();
    const [showSearch, setShowSearch] = useState(false);
    const onCancel = (): void => setNewMessage(undefined);
    const select = (messageId?: string): void => {
      setMessageId(messageId);
      onCancel();
      if (!isSystemPage || messageId === chosenId) return;
      // On a phone the new thread takes the place of the form, which was a step.
      if (messageId && !(isMobile && newMessage)) stepToHash({ messageId });
      else updateHash({ messageId: messageId ?? [] });
    };
    return {
      messageId: chosenId,
      setMessageId,
      newMessage,
      showSearch,
      onCancel,
      onSelectThread: (_event: unknown, { messageId }: Readonly<{ messageId: string }>): void => {
        // The one that is being written has no id yet, and is open.
        if (messageId) select(messageId);
      },
      onMessageSent: (messageId: string) => select(messageId),
      onClose: () => select(),
      onAddNewMessage: (): void => {
        if (newMessage) return onCancel();
        setShowSearch(false);
        if (forum && props.personId) setNewMessage(beginThread(forum, props.personId));
      },
      toggleShowSearch: (): void => {
        if (!showSearch) onCancel();
        setShowSearch(!showSearch);
      },
    };
  }),
  withoutProps("appRouter", "forums", "personId", "communityId"),
);

/** The discussions of a community: their index, and the one that is open. */
export const IndexedMessages = indexedData(IndexedLayout);
