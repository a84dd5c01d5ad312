/*
 * Fills the shared card frame with a meeting: track stripe, time, title, place, labels, speakers,
 * and the controls for taking part. `MeetingCard` asks `useStanding` once for the member's
 * membership and right to join, and passes the meeting to small parts that each read what they
 * show. Reads from collections run inside `useTracker`, with the values they depend on listed
 * beside them. The parts that find nothing to show leave out their block, except for the lines of
 * time and place.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { PrivateMeetingControls } from "korvessa-ui/components/meetings/card/private-controls";
import { PrivateMeetingParticipants } from "korvessa-ui/components/meetings/card/private-participants";
import { PublicMeetingParticipants } from "korvessa-ui/components/meetings/card/public-participants";
import { SpotsLeft } from "korvessa-ui/components/meetings/spots-left";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { CardBodyProps } from "korvessa-ui/components/shared/cards/card";
import { MeetingTime, usePresence } from "korvessa-ui/components/shared/cards/meeting-time";
import { sortSpeakers } from "korvessa-ui/components/shared/cards/sort-speakers";
import {
  MembershipView,
  SCHEDULE_CONTROL_CARDS_CLASSES,
} from "korvessa-ui/components/shared/controls/membership-view";
import type { MembershipActions } from "korvessa-ui/components/shared/controls/membership-view";
import { Icon } from "korvessa-ui/components/shared/icon";
import { Label } from "korvessa-ui/components/shared/labels/label";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withAppContext } from "korvessa-ui/composers/with-app-context";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Prepared } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { StoreState } from "korvessa-ui/store-state";
import { getMeetingTypeLabel } from "korvessa-utilities/common/meeting";
import { getAgendaView } from "korvessa-utilities/constants/agenda";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { Suspense } from "korvessa-vendor/react";
import { useSelector } from "korvessa-vendor/react-redux";

export { sortSpeakers };

// Only a printed agenda has descriptions, and they bring what cleans HTML.
const MessageOverflow = lazyPart(() => import("korvessa-ui/components/shared/message-overflow"));

/**
 * The fields that `Prepared` adds are optional here, so code that reads them has to cope with a
 * meeting that came without them.
 */
type Meeting = RecordIn<"meetings"> & Partial<Prepared>;
type Attribute = RecordIn<"profiles-attributes">;

type Props = CardBodyProps<Meeting> &
  MembershipActions &
  Readonly<{
    /** The path of the meeting's own page. */
    linkTo?: string | undefined;
    /** The card is no link, so it offers one. */
    shouldGoToDetailByButton?: boolean | undefined;
    /** Lists that are not divided into days say it on each card. */
    showDay?: boolean | undefined;
    /**
     * Lifts the limit of `SPEAKERS`; private meetings are not limited in any case.
     */
    alwaysShowSpeakers?: boolean | null | undefined;
    /** The community's own fields for meetings. */
    attributes?: readonly Attribute[] | undefined;
    /** False where nobody can join from the list. */
    enabledForMemberships?: boolean | undefined;
    /**
     * Used only to look up whether this view shows descriptions.
     */
    agendaView?: string | null | undefined;
    /**
     * When false, neither the private controls nor the membership part is drawn.
     */
    isAppOrPreview: boolean;
  }>;

type Chip = Readonly<Record<"_id" | "name", string>> &
  Readonly<{ color?: string | undefined; hasRestrictions: boolean; filled?: boolean | undefined }>;

/**
 * `hasRestrictions` is a method on the record and a plain value on the chip. It is called here,
 * within the tracked function of `Labels`, and not while the chip is drawn.
 */
const toChip = (label: RecordIn<"labels">, filled?: boolean): Chip => ({
  _id: label._id,
  name: label.name,
  color: label.color,
  hasRestrictions: label.hasRestrictions(),
  filled,
});

/** The chips of the tracks, and those of the other labels that cards show. */
function findChips(
  { labelsIds = [], communityId, tracks = [] }: Meeting,
  given: readonly Attribute[] | undefined,
) {
  const { LABELS, MEETINGS, PROFILES_ATTRIBUTES } = COLLECTIONS_NAMES;
  // A track's id can stand among the labels too and would then be shown twice. With labels "a" and
  // "b" and a track "a", only "b" is left to look up.
  const ids = labelsIds.filter((id) => !tracks.some(({ _id }) => _id === id));
  // With no ids left the query is skipped.
  const others =
    ids.length > 0
      ? getCollection(LABELS)
          .find({ _id: { $in: ids } }, { sort: { position: 1 } })
          .fetch()
      : [];
  // An empty list from the caller counts as given: no query is made, and no label but the tracks
  // is shown.
  const attributes =
    given ?? getCollection(PROFILES_ATTRIBUTES).find({ communityId, collectionName: MEETINGS }).fetch();
  return {
    ofTracks: tracks.map((track) => toChip(track, true)),
    ofLabels: others.flatMap((label) => {
      // A label is shown only if some attribute uses its label set and is not hidden on cards. The
      // empty array makes `flatMap` drop the others, while the order by position stays.
      const attribute = attributes.find(({ labelSetId }) => labelSetId === label.labelSetId);
      return attribute && !attribute.isCardHidden ? toChip(label, attribute.isLabelFilled) : [];
    }),
  };
}

/**
 * React keeps `key` to itself, so `_id` is taken out of the chip and the rest goes to `Label` as
 * properties.
 */
const draw = ({ _id, ...chip }: Chip) => <Label key={_id} className="chip" {...chip} />;

/**
 * `source` is the id of the user, whereas the membership is looked up by the id of the person; the
 * two must not be exchanged.
 */
const mayJoin = (communityId: string, source: string | null | undefined, meeting: Meeting): boolean =>
  getCollection(COLLECTIONS_NAMES.PERMISSIONS).can({
    communityId,
    source,
    action: [CRUD.CREATE],
    target: TARGET_ROLES.MEETINGS_MEMBERSHIP,
    options: { group: GROUPS.MEETINGS, context: { meeting } },
  });

/**
 * Three selectors with one value each, because `useSelector` compares results by identity: an
 * object built anew would count as a change at every update of the store.
 */
const selectPersonId = ({ auth }: StoreState) => auth.get("personId");
const selectIsLoggedIn = ({ auth }: StoreState) => Boolean(auth.get("loggedIn"));
const selectUserId = ({ auth }: StoreState) => auth.get("userId");

/** The member's place in a meeting, as far as the list has brought it: a card subscribes to nothing. */
function useStanding(meeting: Meeting) {
  const personId = useSelector(selectPersonId);
  const userId = useSelector(selectUserId);
  const isLoggedIn = useSelector(selectIsLoggedIn);
  // The list names all that the function reads from the component. Another value read inside has
  // to be added to it, or the standing could go stale.
  const standing = useTracker(
    () => ({
      membership: meeting.getMembershipFor({ personId }),
      isAllowed: mayJoin(meeting.communityId, userId, meeting),
    }),
    [meeting, personId, userId],
  );
  return { ...standing, isLoggedIn };
}

type PartProps = Readonly<{ meeting: Meeting }>;

/** When it is, and what is special about it now. */
function Meta({ meeting, showDay }: PartProps & Readonly<{ showDay: boolean }>) {
  // Called here and not in `MeetingCard`, so that a redraw the hook asks for stays within this
  // line.
  const presence = usePresence(meeting);
  return (
    <p className="flexcard_meta">
      <MeetingTime meeting={meeting} showDay={showDay} />
      {meeting.canceledAt && <strong className="flexcard_canceled">Canceled</strong>}
      {presence && <strong className="flexcard_now">{presence}</strong>}
      {meeting.isPrivate && (
        <span className="flexcard_role">
          <Icon name="fal fa-lock" /> Private
        </span>
      )}
    </p>
  );
}

/** The room, how it is met, and for how many more there is a seat. */
function Place({ meeting }: PartProps) {
  const place = useTracker(() => meeting.locationName(), [meeting]);
  // An ordinary meeting in a room gets no type. Where the type reads the same as the place, it is
  // left out below, so that the line does not say one thing twice.
  const type = (meeting.isVirtual() || meeting.isPoster || meeting.isTalkNow) && getMeetingTypeLabel(meeting);
  return (
    <p className="flexcard_place">
      {place && (
        <span>
          <Icon name="fal fa-map-marker-alt" /> {place}
        </span>
      )}
      {type && type !== place && (
        <span className="flexcard_type">
          <Icon name="fal fa-video" /> {type}
        </span>
      )}
      {meeting.shouldShowCapacityToAttendees() && !meeting.hasEnded() && (
        <span>
          <Icon name="fal fa-user" /> <SpotsLeft meeting={meeting} />
        </span>
      )}
    </p>
  );
}

function Labels({ meeting, attributes }: PartProps & Pick<Props, "attributes">) {
  // `attributes` is compared by identity, so a list that builds a new array on each render makes
  // the chips be looked up again each time.
  const { ofTracks, ofLabels } = useTracker(() => findChips(meeting, attributes), [meeting, attributes]);
  if (ofTracks.length + ofLabels.length === 0) return null;
  return (
    <div className="flexcard_labels">
      {ofTracks.length > 0 && <span className="flexcard_track">{ofTracks.map(draw)}</span>}
      {ofLabels.map(draw)}
    </div>
  );
}

/** So many speakers a card names unless its list wants all. */
const SPEAKERS = 3;

type PeopleProps = PartProps &
  Pick<Props, "community" | "alwaysShowSpeakers"> &
  Readonly<{ styleName: StyleName }>;

function People({ meeting, community, alwaysShowSpeakers, styleName }: PeopleProps) {
  // Either setting is enough: the community's for all its meetings, or the meeting's own.
  const isAsEntered = community?.displaySpeakersInOrderEntered || meeting.displaySpeakersOrderEntered;
  const speakers = sortSpeakers(meeting.speakers, Boolean(isAsEntered));
  // Cut after sorting, so the names kept are the first in the order shown. A public meeting with
  // five speakers names three and adds "+2 more"; a private one names all five, and `others` is 0.
  const participants = alwaysShowSpeakers || meeting.isPrivate ? speakers : speakers.slice(0, SPEAKERS);
  if (participants.length === 0) return null;
  const Participants = meeting.isPrivate ? PrivateMeetingParticipants : PublicMeetingParticipants;
  const others = speakers.length - participants.length;
  return (
    <div className="flexcard_people">
      <Participants meetingId={meeting._id} participants={participants} styleName={styleName} isCard />
      {others > 0 && <span className="flexcard_more">+{others} more</span>}
    </div>
  );
}

/** A meeting in a list: when, what, where, by whom, and the member's own place in it. */
export const MeetingCard = withAppContext(function MeetingCard({
  item: meeting,
  community,
  styleName = styleNameDefault,
  linkTo,
  shouldGoToDetailByButton = false,
  showDay = false,
  alwaysShowSpeakers,
  attributes,
  enabledForMemberships = true,
  agendaView,
  isAppOrPreview,
  addMembership,
  removeMembership,
}: Props) {
  const { isPrivate, tracks = [], description } = meeting;
  // Its three fields, `membership`, `isAllowed` and `isLoggedIn`, are spread into `MembershipView`
  // below, so their names have to match that component's properties.
  const standing = useStanding(meeting);
  // There is nothing to join any more. Who was there reads so.
  const isMissed = !standing.membership && meeting.hasEnded();
  const { showDescription = false } = getAgendaView(agendaView);
  // A fragment, since `Card` already draws the root and these parts become its direct children. At
  // most one of the two controls at the end appears. Private controls stay on a canceled or
  // finished meeting; the public ones go when it is canceled, or when it has ended and the viewer
  // was no member.
  return (
    <>
      {tracks.length > 0 && (
        <span className="flexcard_stripe" aria-hidden>
          {tracks.map(({ _id, color }) => (
            <span key={_id} style={{ backgroundColor: color }} />
          ))}
        </span>
      )}
      <div className="flexcard_body">
        <Meta meeting={meeting} showDay={showDay} />
        <h3 className="flexcard_title">{meeting.name}</h3>
        <Place meeting={meeting} />
        <Labels meeting={meeting} attributes={attributes} />
        <People {...{ meeting, community, alwaysShowSpeakers, styleName }} />
        {showDescription && description && (
          <div className="flexcard_description">
            <Suspense>
              <MessageOverflow message={{ body: description }} disableOverflow disableAttachments />
            </Suspense>
          </div>
        )}
        {shouldGoToDetailByButton && linkTo && (
          <AppLink className="button m-small m-outline flexcard_details" to={linkTo}>
            View details
          </AppLink>
        )}
      </div>
      {isPrivate && isAppOrPreview && (
        <PrivateMeetingControls meeting={meeting} membership={standing.membership} skipMembershipSub />
      )}
      {!isPrivate && !meeting.canceledAt && !isMissed && enabledForMemberships && isAppOrPreview && (
        <MembershipView
          {...{ meeting, addMembership, removeMembership, styleName }}
          {...standing}
          classes={SCHEDULE_CONTROL_CARDS_CLASSES}
        />
      )}
    </>
  );
});
