/*
 * Shows who was invited to a private meeting in one of two shapes, chosen by isAppOrPreview:
 * Participant entries, or short spans with an icon and a name. The list is cut to its length
 * first, then mapped to elements, and these go with the separator to joined. Both shapes use the
 * answer found through the person's membership.
 */
import { joined } from "korvessa-ui/components/meetings/card/joined";
import { Participant, type ParticipantsProps } from "korvessa-ui/components/meetings/card/participant";
import type { ShownPerson } from "korvessa-ui/components/person/person";
import { Icon } from "korvessa-ui/components/shared/icon";
import { withAppContext } from "korvessa-ui/composers/with-app-context";
import { MEMBERSHIP_STATUS } from "korvessa-utilities/constants/private-meeting";
import type { PrivateMeetingStatus } from "korvessa-utilities/constants/private-meeting";

type Invited = ShownPerson &
  Readonly<{
    _id: string;
    photoUrl?: string | undefined;
    /** Their part in the meeting. */
    membership?: Readonly<{ getPrivateMeetingStatus(): PrivateMeetingStatus }> | undefined;
  }>;

/** So many names have room in the lists of the admin site. */
const MOST_NAMES = 7;

/**
 * Keyed by the status value that the component reads from a membership. A status without an entry
 * here gives the icon no name.
 */
const ICONS: Readonly<Record<string, string>> = {
  [MEMBERSHIP_STATUS.ACCEPTED.value]: "far fa-check",
  [MEMBERSHIP_STATUS.UNRESPONDED.value]: "far fa-question",
  [MEMBERSHIP_STATUS.DECLINED.value]: "far fa-times",
};

const NO_BREAK_SPACE = "\u00a0";

/** Who has been invited to a private meeting, and what they have answered. */
export const PrivateMeetingParticipants = withAppContext(function PrivateMeetingParticipants({
  participants = [],
  styleName,
  separator,
  isCard = false,
  isAppOrPreview,
}: ParticipantsProps<Invited>) {
  const named = isAppOrPreview ? participants : participants.slice(0, MOST_NAMES);
  // Counts who was cut off: of 10 invited, 7 are named and 3 remain; of 5, none. With
  // isAppOrPreview nobody is cut, so this is 0 and the closing "more" text is left out.
  const remaining = participants.length - named.length;
  const shown = named.map((participant) => {
    const { _id, firstName, lastName, membership, photoUrl } = participant;
    // Undefined for somebody without a membership, whose span then gets no status class.
    const status = membership?.getPrivateMeetingStatus().value;
    if (!isAppOrPreview)
      return (
        <span key={_id} className={status && `m-${status}`}>
          <Icon name={ICONS[status ?? ""]} />
          {NO_BREAK_SPACE}
          {firstName} {lastName}
          {NO_BREAK_SPACE}
        </span>
      );
    return (
      <Participant
        key={_id}
        styleName={styleName}
        profile={participant}
        photoUrl={photoUrl}
        status={status}
        isCard={isCard}
      />
    );
  });
  return (
    <>
      {joined(shown, separator)}
      {remaining > 0 && <span className="m-remaining"> and {remaining} more</span>}
    </>
  );
});
