/*
 * Shows the speakers of a public meeting, either as Participant entries with the community's own
 * profile fields or, without isAppOrPreview, as plain names with credentials. The field names are
 * looked up once for the whole list and handed to each entry. Speakers who fail isKnown are
 * dropped before anything is drawn, and joined receives the rest with the separator.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { joined } from "korvessa-ui/components/meetings/card/joined";
import { Participant, type ParticipantsProps } from "korvessa-ui/components/meetings/card/participant";
import type { ShownPerson } from "korvessa-ui/components/person/person";
import { withAppContext } from "korvessa-ui/composers/with-app-context";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { formatFullNameWithCredentials } from "korvessa-utilities/common/people";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { DEFAULT_PROFILE_IMAGE_URL } from "korvessa-utilities/constants/people";

type Speaker = ShownPerson &
  Readonly<{
    _id: string;
    formattedFullName?: string | undefined;
    photoUrl?: string | undefined;
    /**
     * Drawn in place of the speaker's own record when present. The isKnown filter and the picture
     * still use the outer record.
     */
    profile?: ShownPerson;
  }>;

/** Who has neither a name nor a picture is not shown. */
const isKnown = ({ firstName, lastName, photoUrl }: Speaker): boolean =>
  Boolean(firstName || lastName || (photoUrl && photoUrl !== DEFAULT_PROFILE_IMAGE_URL));

/** The names of the community's own fields for people, in their order. */
const findKeys = (isCard: boolean): string[] =>
  getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES)
    .find(
      {
        collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES,
        ...(isCard && { isCardHidden: { $ne: true } }),
      },
      { sort: { position: 1, name: 1 } },
    )
    .map(({ name }) => name ?? "")
    .filter(Boolean);

/** The speakers of a public meeting. */
export const PublicMeetingParticipants = withAppContext(function PublicMeetingParticipants({
  participants = [],
  styleName,
  separator,
  isCard = false,
  isAppOrPreview,
}: ParticipantsProps<Speaker>) {
  // The lookup depends on isCard, because on a card the fields marked isCardHidden are left out.
  // Fields that lack the mark stay in, since $ne also matches a missing value.
  const displayAttributeKeys = useTracker(() => findKeys(isCard), [isCard]);
  // A speaker with just the default picture is dropped, while one with just a last name stays.
  const shown = participants
    .filter(isKnown)
    .map((participant) =>
      isAppOrPreview ? (
        <Participant
          key={participant._id}
          styleName={styleName}
          profile={participant.profile ?? participant}
          photoUrl={participant.photoUrl}
          displayAttributeKeys={displayAttributeKeys}
          isCard={isCard}
        />
      ) : (
        <span key={participant._id}>{formatFullNameWithCredentials(participant)}</span>
      ),
    );
  return joined(shown, separator);
});
