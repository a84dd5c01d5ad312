/*
 * Shows whom a member wants to meet, people and exhibitors in one list, and lets them reorder,
 * open and remove entries. useWishes subscribes to the requests, then to the profiles they name,
 * and joins both into rows. A finished drag is turned into two places in the stored list and sent
 * to the server, while a removal goes through callRemoveWantToMeetMethod. The order is not kept as
 * state here: rows follow the requests as useWishes reads them.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import updateOrder from "korvessa-api/api/meetings/want-to-meet/update-order";
import { callRemoveWantToMeetMethod } from "korvessa-ui/actions/want-to-meet";
import { show } from "korvessa-ui/actions/flashes";
import { OrganizationImage } from "korvessa-ui/components/organization/organization-image";
import { Portrait } from "korvessa-ui/components/person/portrait";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Delayed } from "korvessa-ui/components/shared/delayed";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import { useIsConnected } from "korvessa-ui/hooks/use-is-connected";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { AppDispatch } from "korvessa-ui/store-state";
import { announceMoves } from "korvessa-ui/util/announce-moves";
import { isSecondTap } from "korvessa-ui/util/second-tap";
import { textOf } from "korvessa-utilities/common/operation";
import { formatFullNameWithCredentials } from "korvessa-utilities/common/people";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { getUrl, TYPES } from "korvessa-utilities/constants/system-pages";
import { WANT_TO_MEET_TYPE } from "korvessa-utilities/constants/want-to-meet";
import { call } from "korvessa-utilities/lib/ddp/call";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { DndContext, KeyboardSensor, PointerSensor, useSensor, useSensors } from "korvessa-vendor/dnd-kit";
import type { DragEndEvent } from "korvessa-vendor/dnd-kit";
import {
  SortableContext,
  sortableKeyboardCoordinates,
  useSortable,
  verticalListSortingStrategy,
} from "korvessa-vendor/dnd-kit/sortable";
import type { MouseEvent, ReactNode } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

const { ORGANIZATIONS_PROFILES, PEOPLE_PROFILES, WANT_TO_MEET } = COLLECTIONS_NAMES;

type Scope = Readonly<{ personId: string; communityId: string }>;

/** Somebody on the list, or an exhibitor: as much as the list shows. */
type Wish = Readonly<{
  /**
   * Identifies the request and not the person or exhibitor; dragging, reordering and removing all
   * go by it.
   */
  _id: string;
  /** The place in the stored list, in which those stand too whom nobody sees any more. */
  place: number;
  name: string;
  about: string;
  url: string;
  /** What was arranged between the two. */
  meetingId: string | undefined;
  picture: ReactNode;
}>;

/** The member's wishes in their order; nothing while they are on their way. */
function useWishes({ personId, communityId }: Scope): readonly Wish[] | undefined {
  // Undefined stands for loading and an empty array for no visible wishes; the list draws
  // something different for each, so the two must not be mixed.
  return useTracker(() => {
    const terms = { personId, communityId };
    // The requests have to be complete first, since the ids for the second round of subscriptions
    // are taken from them.
    if (subscribe("meetings/wantToMeet#search", terms).isLoading()) return undefined;
    const requests = getCollection(WANT_TO_MEET).findBy("search", terms).fetch();
    // Whatever is not an organization is treated as a person, both when ids are gathered and when
    // rows are built.
    const isBooth = (type: unknown): boolean => type === WANT_TO_MEET_TYPE.ORGANIZATION;
    const idsOf = (isWanted: (type: unknown) => boolean): string[] =>
      requests.filter((request) => isWanted(request.requesteeType)).map((request) => request.requesteeId);
    const [booths, people] = [idsOf(isBooth), idsOf((type) => !isBooth(type))];
    // A kind without ids gives false in place of a subscription, so a list with no exhibitors does
    // not wait for any. The check below passes over such entries.
    const subscriptions = [
      people.length > 0 && subscribe("people/profiles#byPeopleIds", { communityId, peopleIds: people }),
      booths.length > 0 && subscribe("organizations/organizations#byIds", { communityId, ids: booths }),
    ];
    // Waits for both kinds, because a profile that is not found below drops its row. Without this,
    // rows would be missing while their profiles are still on the way.
    if (subscriptions.some((subscription) => subscription && subscription.isLoading())) return undefined;
    // The index is taken before rows are dropped. With requests A, B and C of which B has no
    // profile, A has place 0 and C has place 2, although C is the second row on the screen.
    return requests.flatMap(({ _id, requesteeId, requesteeType, meetingId }, place): Wish[] => {
      if (isBooth(requesteeType)) {
        const booth = getCollection(ORGANIZATIONS_PROFILES).findOne({
          organizationId: requesteeId,
          communityId,
        });
        const url = getUrl(TYPES.ORGANIZATION_DETAILS, { organizationId: requesteeId });
        const picture = <OrganizationImage photoUrl={booth?.photoUrl()} alt="" />;
        const name = booth?.name ?? "";
        // No record of the exhibitor in this community means no row, but its request still counts
        // in the places of those after it.
        return booth ? [{ _id, place, url, meetingId, name, about: "Exhibitor", picture }] : [];
      }
      const profile = getCollection(PEOPLE_PROFILES).findOne({ personId: requesteeId, communityId });
      if (!profile) return [];
      // Empty parts leave no stray comma: a title without a company gives just the title, and with
      // neither the text is empty and the row leaves it out.
      const about = [profile.title, profile.companyName].filter(Boolean).join(", ");
      const url = getUrl(TYPES.ATTENDEE_DETAILS, { personId: requesteeId });
      const picture = <Portrait person={profile} photoUrl={profile.photoUrl()} />;
      const name = formatFullNameWithCredentials(profile);
      return [{ _id, place, url, meetingId, name, about, picture }];
    });
  }, [personId, communityId]);
}

type RowProps = Readonly<{ wish: Wish; styleName: StyleName; onRemove: (event: MouseEvent) => void }>;

/**
 * One sortable row. The drag listeners sit on the handle alone, so that the links and the remove
 * button in the same row keep their ordinary clicks and keys.
 */
function WishRow({ wish, styleName, onRemove }: RowProps) {
  const { _id, name, about, url, meetingId, picture } = wish;
  const { setNodeRef, setActivatorNodeRef, attributes, listeners, transform, transition, isDragging } =
    useSortable({ id: _id });
  // Only the vertical shift is used, so a row cannot be pulled sideways out of the list. The
  // dragged row is positioned because zIndex needs it to lift the row above its neighbours.
  const style = {
    transition,
    translate: transform ? `0 ${transform.y}px` : undefined,
    ...(isDragging && ({ position: "relative", zIndex: 1, background: "var(--raised)" } as const)),
  };
  return (
    <li ref={setNodeRef} {...styleName("wantToMeetItem")} style={style} data-cy="want-to-meet-item">
      <button
        type="button"
        ref={setActivatorNodeRef}
        {...attributes}
        {...listeners}
        {...styleName("dragHandle")}
        aria-label={`Move ${name}`}
      >
        <Icon name="far fa-grip-lines" />
      </button>
      <AppLink to={url} {...styleName("wantToMeetLink")}>
        {picture}
        <span {...styleName("wantToMeetText")}>
          <strong>{name}</strong>
          {about && <small>{about}</small>}
        </span>
      </AppLink>
      {meetingId && (
        <AppLink
          to={getUrl(TYPES.MEETINGS_PRIVATE_DETAILS, { meetingId })}
          className="button m-tertiary m-small m-icon-only"
          title="Your meeting"
          aria-label={`Your meeting with ${name}`}
        >
          <Icon name="far fa-calendar-check" />
        </AppLink>
      )}
      <button
        type="button"
        className="button m-tertiary m-small m-icon-only"
        aria-label={`Remove ${name}`}
        onClick={onRemove}
      >
        <Icon name="far fa-times" />
      </button>
    </li>
  );
}

type Props = Scope & Readonly<{ styleName: StyleName }>;

/** Whom a member wants to meet, in the order in which they matter. */
const WantToMeetList = withElementQueries({ defer: true })((props: Props) => {
  const { styleName } = props;
  const wishes = useWishes(props);
  const { isConnected } = useIsConnected();
  const dispatch = useDispatch<AppDispatch>();
  // The pointer must travel 4 pixels before a drag begins, so a plain press on the handle moves
  // nothing. The second sensor makes the same reordering possible from the keyboard.
  const sensors = useSensors(
    useSensor(PointerSensor, { activationConstraint: { distance: 4 } }),
    useSensor(KeyboardSensor, { coordinateGetter: sortableKeyboardCoordinates }),
  );
  // Both early returns come after the hooks above, which have to run on every render.
  if (!wishes) return <Delayed />;
  if (wishes.length === 0)
    return (
      <EmptyState
        icon="fal fa-handshake"
        title="Nobody yet"
        text="Open somebody's profile, or an exhibitor's, and add them to this list."
        className="m-transparent m-filled"
        styleName={styleName}
      >
        <AppLink to={getUrl(TYPES.ATTENDEES)} className="button m-secondary">
          See who is here
        </AppLink>
      </EmptyState>
    );

  // Must be in the order in which the rows are drawn, since the sorting strategy works out the
  // shifts from it.
  const ids = wishes.map(({ _id }) => _id);
  // Gives the place in the stored list and not the index on the screen. An id that is not found,
  // such as the undefined of a drop outside the list, gives undefined.
  const placeOf = (id: unknown) => wishes.find(({ _id }) => _id === id)?.place;
  const move = ({ active, over }: DragEndEvent): void => {
    const [sourceOrder, targetOrder] = [placeOf(active.id), placeOf(over?.id)];
    // Dropping outside the list or back on the same row sends nothing. The check is against
    // undefined because 0 is the valid place of the first entry.
    if (sourceOrder === undefined || targetOrder === undefined || sourceOrder === targetOrder) return;
    // In the example of A at 0 and C at 2, dragging C onto A sends sourceOrder 2 and targetOrder
    // 0. Screen indexes would send 1 and 0 and so name the unseen B as the source.
    call(updateOrder, { _id: String(active.id), sourceOrder, targetOrder }, undefined, (error: unknown) => {
      dispatch(show(textOf(error, "reason") ?? "The list could not be put into this order.", FLASH_WARNING));
    });
  };
  return (
    <DndContext sensors={sensors} onDragEnd={move} accessibility={announceMoves(wishes)}>
      <SortableContext items={ids} strategy={verticalListSortingStrategy}>
        <ul {...styleName("wantToMeetList")}>
          {wishes.map((wish) => (
            <WishRow
              key={wish._id}
              wish={wish}
              styleName={styleName}
              onRemove={(event) => {
                // After the first click the next row is there.
                if (isSecondTap(event)) return;
                // isConnected and dispatch come from hooks, which cannot be called inside a click
                // handler, so they are read above and handed on.
                const { _id, name: requesteeFullName } = wish;
                callRemoveWantToMeetMethod({ _id, requesteeFullName, isConnected, dispatch });
              }}
            />
          ))}
        </ul>
      </SortableContext>
    </DndContext>
  );
});

export default WantToMeetList;
