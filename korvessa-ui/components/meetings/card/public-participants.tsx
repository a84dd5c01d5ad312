import { getCollection } from "korvessa-platform/collection/registry";
import { joined } from "korvessa-ui/components/meetings/card/joined";
import { Person } from "korvessa-ui/components/person/person";
import type { ShownPerson } from "korvessa-ui/components/person/person";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withAppContext } from "korvessa-ui/composers/with-app-context";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { formatFullNameWithCredentials } from "korvessa-utilities/common/people";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { DEFAULT_PROFILE_IMAGE_URL } from "korvessa-utilities/constants/people";
import { PEOPLE_GALLERY_ITEM_SIZES, PEOPLE_GALLERY_PHOTO_SIZES } from "korvessa-utilities/constants/widgets";

type Participant = ShownPerson &
  Readonly<{
    _id: string;
    formattedFullName?: string | undefined;
    photoUrl?: string | undefined;
    profile?: ShownPerson;
  }>;

type Props = Readonly<{
  meetingId?: string | undefined;
  participants?: readonly Participant[] | undefined;
  styleName?: StyleName | undefined;
  /** Stands between two people. */
  separator?: string | undefined;
  isCard?: boolean | undefined;
  isAppOrPreview: boolean;
}>;

/** Who has neither a name nor a picture is not shown. */
const isKnown = ({ firstName, lastName, photoUrl }: Participant): boolean =>
  Boolean(firstName || lastName || (photoUrl && photoUrl !== DEFAULT_PROFILE_IMAGE_URL));

/** The names of the community's own fields for people. */
const findKeys = (isCard: boolean): string[] =>
  getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES)
    .find({
      collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES,
      ...(isCard && { isCardHidden: { $ne: true } }),
    })
    .map(({ name }) => name ?? "")
    .filter(Boolean);

/** The speakers of a public meeting. */
export const PublicMeetingParticipants = withAppContext(function PublicMeetingParticipants({
  participants = [],
  styleName,
  separator,
  isCard = false,
  isAppOrPreview,
}: Props) {
  const displayAttributeKeys = useTracker(() => findKeys(isCard), [isCard]);
  const shown = participants
    .filter(isKnown)
    .map((participant) =>
      isAppOrPreview ? (
        <Person
          key={participant._id}
          className="m-xsmall"
          styleName={styleName}
          profile={participant.profile ?? participant}
          photoUrl={participant.photoUrl}
          photoSize={PEOPLE_GALLERY_PHOTO_SIZES.XSMALL}
          itemSize={PEOPLE_GALLERY_ITEM_SIZES.XSMALL}
          displayAttributeKeys={displayAttributeKeys}
          enableLink={false}
          enableRibbons={false}
          isCard={isCard}
        />
      ) : (
        <span key={participant._id}>{formatFullNameWithCredentials(participant)}</span>
      ),
    );
  return joined(shown, separator);
});
