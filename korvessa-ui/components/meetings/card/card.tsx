/*
 * Draws a meeting as a list item around the shared card. It is memoized with isSame, which
 * compares a few props and leaves the meeting itself to shouldUpdateMeeting. A change in any other
 * prop, such as onClick, does not cause a redraw by itself, so a new prop that affects the drawing
 * has to be added to that comparison.
 */
import { shouldUpdateMeeting } from "korvessa-ui/components/meetings/helpers";
import { Card } from "korvessa-ui/components/shared/cards/card";
import type { CardProps } from "korvessa-ui/components/shared/cards/card";
import { MeetingCard } from "korvessa-ui/components/shared/cards/meeting-card";
import { getMeetingUrl } from "korvessa-ui/containers/helpers/meetings/urls";
import type { PaginableRef } from "korvessa-ui/composers/paginable/element-refs";
import { CARD_TYPES } from "korvessa-utilities/constants/card";
import { clsx } from "korvessa-vendor/clsx";
import { memo } from "korvessa-vendor/react";
import type { ComponentProps, MouseEvent, Ref } from "korvessa-vendor/react";

type Body = ComponentProps<typeof MeetingCard>;

/**
 * The item comes back as optional through the card's props, while linkTo and type are left out
 * because they are set here.
 */
type Props = Omit<Body, "item" | "linkTo"> &
  Partial<Omit<CardProps<Body["item"]>, "linkTo" | "type">> &
  Readonly<{
    id?: string | undefined;
    /** Tells a list that is shown in pages about the element. */
    paginableRef?: PaginableRef | undefined;
    /**
     * When given, it is handed to paginableRef, and the result becomes the ref of the list item;
     * otherwise paginableRef is that ref itself.
     */
    innerRef?: Ref<never> | undefined;
    onClick?: ((event: MouseEvent) => void) | undefined;
  }>;

/** What decides whether a card that is there already is drawn again. Who looks at it, it learns by itself. */
const isSame = (previous: Props, next: Props): boolean =>
  previous.isSelected === next.isSelected &&
  previous.alwaysShowSpeakers === next.alwaysShowSpeakers &&
  previous.styleName === next.styleName &&
  previous.attributes === next.attributes &&
  !shouldUpdateMeeting(previous.item, next.item);

/** A meeting as an item of a list. */
export const MeetingCardItem = memo(function MeetingCardItem(props: Props) {
  // These are taken out so that they do not reach the card with the rest. The rest is spread first
  // below, so the class, type and link set here win.
  const { id, item, innerRef, paginableRef, onClick, ...rest } = props;
  if (!item) return null;
  return (
    <li
      key={id}
      className="flex-item"
      ref={innerRef ? paginableRef?.(innerRef) : paginableRef}
      onClick={onClick}
    >
      <Card
        {...rest}
        className={clsx("m-meeting", item.isPrivate && "m-private")}
        type={CARD_TYPES.MEETING}
        Component={MeetingCard}
        item={item}
        linkTo={getMeetingUrl(item)}
      />
    </li>
  );
}, isSame);

export default MeetingCardItem;
