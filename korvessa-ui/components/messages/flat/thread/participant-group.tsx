/*
 * Draws one shared picture and the joined full names of the given people, where a conversation has
 * several others; the picture's alt text is empty because the names beside it already say who is
 * meant.
 */
import { Image } from "korvessa-ui/components/image/image";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { joinAndPluralize } from "korvessa-utilities/common/pluralize";

type Props = Readonly<{ profiles: readonly RecordIn<"people-profiles">[] }>;

/** Several people who share a conversation, in one line. */
export const ParticipantGroup = ({ profiles }: Props) => (
  <div className="profile">
    <Image className="avatar" src="/packages/korvessa-styles/images/group-default.png" alt="" />
    <div className="info">
      <div className="name">{joinAndPluralize(profiles.map((profile) => profile.getFullName()))}</div>
    </div>
  </div>
);

export default ParticipantGroup;
