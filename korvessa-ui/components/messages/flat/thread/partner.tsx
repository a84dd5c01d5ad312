import { ParticipantGroup } from "korvessa-ui/components/messages/flat/thread/participant-group";
import MessageParticipant from "korvessa-ui/components/messages/thread/participant";
import type { Message } from "korvessa-ui/components/messages/types";
import { Portrait } from "korvessa-ui/components/person/portrait";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";

type Props = Readonly<{
  /** What began the conversation. */
  message: Message;
  personId: string | null | undefined;
  /** The others who take part, as far as the reader may see them. */
  partners: readonly RecordIn<"people-profiles">[];
  clickable?: boolean | undefined;
  showExtra?: boolean | undefined;
}>;

/** Stands for somebody who was removed from the event or is hidden from the reader. */
const Unknown = () => (
  <div className="profile">
    <Portrait className="avatar avatar-img" person={{}} />
    <div className="info">
      <div className="name">Unknown person</div>
    </div>
  </div>
);

/** With whom a conversation is: one's own name stands there only when one has written to oneself. */
export function Partner({ message, personId, partners, ...shown }: Props) {
  const author = useTracker(() => message.authorProfile(), [message._id]);
  if (partners.length > 1) return <ParticipantGroup profiles={partners} />;
  // Of whoever began it and has left since not even an id is there.
  const isWithOthers = [message.authorId, ...(message.recipientsIds ?? [])].some((id) => id !== personId);
  if (partners.length === 0 && isWithOthers) return <Unknown />;
  return <MessageParticipant {...shown} profile={partners[0] ?? author} />;
}
