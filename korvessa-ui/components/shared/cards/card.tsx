import { settingsOverrides } from "korvessa-styles/styles/shared/admin-overrides";
import { Checkbox } from "korvessa-ui/components/orvane-ui/checkbox";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { Community } from "korvessa-ui/contexts/community";
import { callOperation, memberOf } from "korvessa-utilities/common/operation";
import { isSecondTap } from "korvessa-ui/util/second-tap";
import { CARD_TYPES } from "korvessa-utilities/constants/card";
import { clsx } from "korvessa-vendor/clsx";
import type { ComponentType, ElementType, MouseEvent, ReactNode } from "korvessa-vendor/react";

type Identified = Readonly<{ _id: string }>;

/** What a card hands on to its body, beside all that its caller gives it. */
export type CardBodyProps<Item> = Readonly<{
  item: Item;
  community?: Community | undefined;
  styleName?: StyleName | undefined;
}>;

export type CardProps<Item> = CardBodyProps<Item> &
  Readonly<{
    type?: keyof typeof CARD_TYPES | undefined;
    /** The path of the item's own page. */
    linkTo?: string | undefined;
    /** The body offers its own way to that page, and the card itself is no link. */
    shouldGoToDetailByButton?: boolean | undefined;
    enableLink?: boolean | undefined;
    CardRoot?: ElementType | undefined;
    disableLoadingBar?: boolean | undefined;
    borderColor?: string | null | undefined;
    select?: ((id: string) => void) | undefined;
    unselect?: ((id: string) => void) | undefined;
    /** Without it the card cannot be chosen. */
    isSelected?: ((id: string) => boolean) | undefined;
    isSelectionDisabled?: boolean | undefined;
    className?: string | undefined;
  }>;

const isList = (value: unknown): value is readonly unknown[] => Array.isArray(value);

const hasRibbon = (item: unknown): boolean => {
  const ribbons = callOperation(item, "ribbonLabels");
  return isList(ribbons) && ribbons.length > 0;
};

function hasTracks(item: unknown): boolean {
  const tracks = memberOf(item, "tracks");
  return isList(tracks) && tracks.length > 0;
}

type SelectionProps = Identified & Pick<CardProps<Identified>, "select" | "unselect" | "isSelected">;

function Selection({ _id, select, unselect, isSelected }: SelectionProps) {
  const isChosen = isSelected?.(_id) ?? false;
  const turn = (event: MouseEvent): void => {
    event.preventDefault();
    event.stopPropagation();
    (isChosen ? unselect : select)?.(_id);
  };
  return (
    <div className="flexcard_checkbox" onClickCapture={turn}>
      <Checkbox settings={settingsOverrides} checked={isChosen} />
    </div>
  );
}

/** After a double click on a button of a card, the next card can have come under the pointer: its page is not asked for. */
function openOnce(event: MouseEvent): void {
  if (isSecondTap(event)) event.preventDefault();
}

/** The frame that all cards share; what they show is drawn by `Component`, which gets all of the card's properties. */
export function Card<Item extends Identified, Body extends CardBodyProps<Item>>(
  props: CardProps<Item> & Omit<Body, keyof CardProps<Item>> & Readonly<{ Component: ComponentType<Body> }>,
): ReactNode;
export function Card({
  Component,
  ...props
}: CardProps<Identified> & Readonly<{ Component: ComponentType<CardProps<Identified>> }>) {
  const { item, type, linkTo, shouldGoToDetailByButton = false, borderColor, className } = props;
  const { enableLink = Boolean(linkTo) && !shouldGoToDetailByButton } = props;
  const { isSelected, isSelectionDisabled = false, select, unselect, disableLoadingBar = false } = props;
  const Root: ElementType = props.CardRoot ?? (linkTo ? AppLink : "div");
  const link = linkTo
    ? { to: linkTo, enableLink, ...(props.CardRoot ? { disableLoadingBar } : { onClick: openOnce }) }
    : {};
  // A card that leads nowhere itself still has buttons, which would count as disabled with it.
  const frame = Root === AppLink && !enableLink ? { role: undefined, "aria-disabled": undefined } : {};
  const isMeeting = type === CARD_TYPES.MEETING;
  return (
    <Root
      {...link}
      {...frame}
      className={clsx("flexcard", className, {
        "m-category": type === CARD_TYPES.PERSON && hasRibbon(item),
        "m-trackless": !isMeeting || !hasTracks(item),
        "m-link": enableLink,
        "m-border": borderColor,
      })}
      style={borderColor ? { border: `1px solid ${borderColor}`, boxShadow: "none" } : undefined}
    >
      {isSelected && !isSelectionDisabled ? (
        <Selection _id={item._id} select={select} unselect={unselect} isSelected={isSelected} />
      ) : (
        <div className="flexcard_checkbox" />
      )}
      <Component {...props} />
    </Root>
  );
}
