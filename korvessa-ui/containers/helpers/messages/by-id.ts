/*
 * Fetches one message by the messageId prop and adds its forum, which is found through the message
 * itself, so a page need not know the forum's id. The caller's options are spread first, so they
 * cannot replace the collection, the publication or the other settings fixed here.
 */
import byIdData from "korvessa-ui/containers/helpers/by-id-data";
import type { FromProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SUBSCRIBE_INSTANT_EXPIRES } from "korvessa-utilities/constants/performance";

type Forum = RecordIn<"messages-forums">;
type Options<Needed> = Readonly<{
  idPropFilter?: FromProps<Needed, unknown>;
  propsToWatch?: readonly string[];
  shouldRun?: FromProps<Needed, unknown>;
  warnNoId?: boolean;
}>;

/**
 * While there is no message, or it has no forum, the forum prop is left out altogether.
 */
function findForum(message: RecordIn<"messages"> | undefined): Readonly<{ forum?: Forum }> {
  const forum = message?.getForum();
  return forum ? { forum } : {};
}

/** Brings a message with the whole conversation below it, and its forum. */
export const messageById = <Needed extends object = object>(options: Options<Needed> = {}) =>
  byIdData({
    ...options,
    collection: COLLECTIONS_NAMES.MESSAGES,
    propName: "message",
    idPropName: "messageId",
    publicationName: "messages/messages#byId",
    shouldBlock: true,
    enableLogging: true,
    getDefaultTerms: () => ({ shouldFetchAllLevels: true }),
    expireIn: SUBSCRIBE_INSTANT_EXPIRES,
    moreResults: findForum,
  })();
