/*
 * Draws the items of one group as a list, each through the manager's Item, which is given the card
 * component and a loader component. What the list says of its items and its selection is passed on
 * to each card. The _id of an item serves as key, as name and, by getRowId, as element id, so it
 * must be unique among the items.
 */
import { getRowId } from "korvessa-ui/components/shared/tables/grouped/helpers";
import { Loader } from "korvessa-ui/components/shared/tables/grouped/loader";
import type { Identified } from "korvessa-ui/composers/paginable/elements";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import type { PaginableRef } from "korvessa-ui/composers/paginable/element-refs";
import { clsx } from "korvessa-vendor/clsx";
import type { ComponentType } from "korvessa-vendor/react";

/** What a list says of single items. */
type ItemFunctions<Item> = Readonly<{
  getItemClassName?: ((item: Item) => string | undefined) | undefined;
  /**
   * Group asks this for the first item only, so items of one group should agree on it.
   */
  getGroupClassName?: ((item: Item) => string | undefined) | undefined;
  shouldShowDescription?: ((item: Item) => boolean) | undefined;
  shouldUseColorBorders?: ((item: Item) => boolean) | undefined;
  getCardBorderColor?: ((item: Item) => string | undefined) | undefined;
  shouldShowTags?: ((item: Item) => boolean) | undefined;
}>;

/**
 * Group does not read these: they go on to the cards as they came, which is why their types are
 * left open.
 */
export type Selecting = Readonly<{
  select?: unknown;
  unselect?: unknown;
  isSelected?: unknown;
  getSelectionMeta?: unknown;
  selected?: unknown;
}>;

/** What each card of a list is given, beside the list's own properties. */
export type GroupItemProps<Item> = ItemFunctions<Item> &
  Selecting &
  Readonly<{
    item?: Item | undefined;
    id?: string | undefined;
    /**
     * Takes no item, unlike the handler of the group: Group binds each card's own item into it.
     */
    onRowClick?: (() => void) | undefined;
    paginableRef?: PaginableRef | undefined;
  }>;

export type GroupProps<Item extends Identified = Identified> = ItemFunctions<Item> &
  Selecting &
  Readonly<{
    items?: readonly Item[];
    Item: ComponentType<GroupItemProps<Item>>;
    onRowClick?: ((item: Item) => void) | undefined;
    groupClassName?: string | undefined;
    /**
     * Only Item is used here, so a caller needs no whole manager.
     */
    PaginableManager: Pick<Manager, "Item">;
    paginableRef?: PaginableRef | undefined;
  }>;

/** The cards of one group of a list. */
export function Group<Item extends Identified>({
  items = [],
  Item,
  onRowClick,
  groupClassName = "",
  PaginableManager,
  paginableRef,
  ...rest
}: GroupProps<Item>) {
  // An empty group has no first item, so it gets no class of a kind, but its ul is still drawn. A
  // kind of "wide" gives "wide-group m-grid".
  const [first] = items;
  const kind = first && rest.getGroupClassName?.(first);
  return (
    <ul className={clsx("flex-block", groupClassName, kind && `${kind}-group m-grid`)} ref={paginableRef}>
      {items.map((item) => (
        <PaginableManager.Item<GroupItemProps<Item>>
          {...rest}
          key={item._id}
          name={item._id}
          id={getRowId(item)}
          item={item}
          component={Item}
          loaderComponent={Loader}
          onRowClick={() => onRowClick?.(item)}
        />
      ))}
    </ul>
  );
}
