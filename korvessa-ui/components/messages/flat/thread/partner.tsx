import { ParticipantGroup } from "korvessa-ui/components/messages/flat/thread/participant-group";
import MessageParticipant, { Unknown } from "korvessa-ui/components/messages/thread/participant";
import type { Message } from "korvessa-ui/components/messages/types";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { uniq } from "korvessa-vendor/lodash";

type Props = Readonly<{
  /** What began the conversation. */
  message: Message;
  personId: string | null | undefined;
  /** The others who take part, as far as the reader may see them. */
  partners: readonly RecordIn<"people-profiles">[];
  clickable?: boolean | undefined;
  showExtra?: boolean | undefined;
}>;

/** With how many others a conversation was begun. Of whoever began it and has left since not even an id is there. */
export const countOthers = ({ authorId, recipientsIds }: Message, personId: Props["personId"]): number =>
  uniq([authorId, ...(recipientsIds ?? [])]).filter((id) => id !== personId).length;

/** With whom a conversation is: one's own name stands there only when one has written to oneself. */
export function Partner({ message, personId, partners, ...shown }: Props) {
  const author = useTracker(() => message.authorProfile(), [message._id, message.authorId]);
  if (partners.length > 1) return <ParticipantGroup profiles={partners} />;
  if (partners.length === 0 && countOthers(message, personId) > 0) return <Unknown />;
  return <MessageParticipant {...shown} profile={partners[0] ?? author} />;
}
