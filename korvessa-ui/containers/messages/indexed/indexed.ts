import Message from "korvessa-collections/models/messages/message";
import { randomId } from "korvessa-platform/random";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { withDeviceData } from "korvessa-ui/composers/with-device-data/with-device-data";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { withoutProps } from "korvessa-ui/containers/helpers/kept-props";
import forumsOfCommunity from "korvessa-ui/containers/helpers/messages/forums/by-current-community-data";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { replaceHash, updateQuery } from "korvessa-utilities/common/url/query-string-helper";
import { FORUM_TYPES } from "korvessa-utilities/constants/messages";
import { useState } from "korvessa-vendor/react";

type Index = Readonly<{
  communityId?: string | null | undefined;
  personId?: string | null | undefined;
  forums?: readonly RecordIn<"messages-forums">[];
  messageId?: string | undefined;
  /** Its address names the open thread. */
  isSystemPage?: boolean | undefined;
}>;

const beginThread = ({ communityId, personId, forums = [] }: Index): Message =>
  new Message({
    _id: randomId(),
    communityId,
    authorId: personId,
    forumId: forums[0]?._id,
    createdAt: new Date(),
    messagesCount: 0,
    totalMessagesCount: 1,
    likedCount: 0,
    parentId: null,
  });

/** Lets members choose a thread among those of the community, search for one, and begin another. */
export const indexedData = compose(
  currentPersonAware(),
  forumsOfCommunity({ filter: { type: FORUM_TYPES.GENERAL } }),
  withDeviceData({ name: "IndexedMessages" }),
  adds("withThreads", (props: Index) => {
    const { isSystemPage = false } = props;
    const [chosenId, setMessageId] = useState(props.messageId);
    const [newMessage, setNewMessage] = useState<Message>();
    const [showSearch, setShowSearch] = useState(false);
    const onCancel = (): void => setNewMessage(undefined);
    const select = (messageId: string): void => {
      if (isSystemPage) replaceHash(updateQuery(window.location.hash || "#/?", { messageId }));
      else setMessageId(messageId);
      onCancel();
    };
    return {
      messageId: isSystemPage ? props.messageId : chosenId,
      setMessageId,
      newMessage,
      showSearch,
      onCancel,
      onSelectThread: (_event: unknown, { messageId }: Readonly<{ messageId: string }>) => select(messageId),
      onMessageSent: select,
      onAddNewMessage: (): void => {
        if (newMessage) return onCancel();
        setShowSearch(false);
        setNewMessage(beginThread(props));
      },
      toggleShowSearch: (): void => {
        if (!showSearch) onCancel();
        setShowSearch(!showSearch);
      },
    };
  }),
  withoutProps("appRouter", "forums", "personId", "communityId"),
);

export default indexedData;
