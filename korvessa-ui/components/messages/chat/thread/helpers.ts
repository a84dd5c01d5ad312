import type { Message } from "korvessa-ui/components/messages/types";
import { isEqual } from "korvessa-vendor/lodash";

type Line = Readonly<{ message: Pick<Message, "authorProfile"> }>;

/** Whether a line can stay as it is drawn. Until its author is known any change may bring them. */
export const checkMessageMemo = (previous: Line, next: Line): boolean =>
  Boolean(previous.message.authorProfile()?.personId) && isEqual(previous.message, next.message);
