/*
 * Turns the profiles of a conversation's participants into a row of avatars with tooltips, in the
 * order given, passing over those that have no person id.
 */
import { TooltipAvatar } from "korvessa-ui/components/people/tooltip";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";

type Props = Readonly<{ profiles: readonly RecordIn<"people-profiles">[] }>;

/** The pictures of those who share a conversation. Each leads to the person's page. */
export const Participants = ({ profiles }: Props) => (
  <div className="participants">
    <div className="participants-list">
      {profiles.flatMap((profile) => {
        const { _id, personId, firstName, lastName, companyName } = profile;
        // An empty array vanishes when flatMap flattens, so a skipped profile leaves no gap.
        if (!personId) return [];
        return (
          <TooltipAvatar
            key={_id}
            className="participant"
            personId={personId}
            firstName={firstName}
            lastName={lastName}
            companyName={companyName}
            photoUrl={profile.photoUrl()}
          />
        );
      })}
    </div>
  </div>
);
