/*
 * Shows a button that opens a menu over the page, with the children as entries and a way to
 * cancel. `isHidden` is the only state: `turn` serves the button, Cancel and a click beside the
 * entries, while `choose` follows a click on an entry. Whichever way the menu opens or closes,
 * `onShow` is told. The menu stays in the document while hidden and is only marked by a class.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { toEntries } from "korvessa-ui/components/shared/menu-entries";
import { trapFocus } from "korvessa-utilities/common/accessibility";
import { clsx } from "korvessa-vendor/clsx";
import { useEffect, useRef, useState } from "korvessa-vendor/react";
import type { MouseEvent, PropsWithChildren } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Readonly<{
    className?: string | undefined;
    triggerClassName?: string;
    triggerIcon?: string;
    /** Offers the menu though it has no entries, or none yet. */
    showWithoutChildren?: boolean;
    /** Learns whether the menu was hidden before. */
    onShow?: (wasHidden: boolean) => void;
    /** The element around the entries: "ul" for those that are items of a list. */
    List?: "div" | "ul";
  }>
>;

/** Further actions, in a menu over the page. */
export function ModalOverlayMenu({
  className,
  triggerClassName = "modalOverlayTrigger m-tertiary m-icon-only",
  triggerIcon = "far fa-ellipsis-h",
  showWithoutChildren = false,
  onShow,
  List = "div",
  children,
}: Props) {
  const [isHidden, setIsHidden] = useState(true);
  const triggerRef = useRef<HTMLButtonElement>(null);
  const menuRef = useRef<HTMLDivElement>(null);
  // Waits until the menu has been drawn without its hiding class, as a hidden element may not take
  // the focus. Its `tabIndex` of -1 lets it be focused from code.
  useEffect(() => {
    if (!isHidden) menuRef.current?.focus();
  }, [isHidden]);

  // Gives the focus back to the button, so that keyboard users go on from where they opened the
  // menu.
  const close = (): void => {
    onShow?.(false);
    setIsHidden(true);
    triggerRef.current?.focus();
  };
  // Runs after the entry's own click. In an open menu `isHidden` is false, so the menu is hidden
  // and `onShow` gets false. Unlike `close` it leaves the focus alone.
  const choose = (): void => {
    setIsHidden(!isHidden);
    onShow?.(isHidden);
  };
  const turn = (event: MouseEvent): void => {
    event.preventDefault();
    // Keeps the click from elements around the menu, such as a link or a card that holds it.
    event.stopPropagation();
    if (!isHidden) return close();
    onShow?.(true);
    setIsHidden(false);
  };
  const entries = toEntries(children, choose);
  // Has to stay below the hooks, which must run in the same order on every draw, even when there
  // is nothing to offer.
  if (entries.length === 0 && !showWithoutChildren) return null;
  return (
    <>
      <button
        ref={triggerRef}
        type="button"
        className={triggerClassName}
        data-cy="modal-overlay-trigger"
        aria-label="More options"
        aria-expanded={!isHidden}
        onClick={turn}
      >
        <Icon name={triggerIcon} />
      </button>
      <div
        ref={menuRef}
        className={clsx("modalOverlayMenu", className, isHidden && "m-hidden")}
        role="dialog"
        aria-modal
        aria-label="More options"
        tabIndex={-1}
        onClick={(event) => {
          // Beside the entries.
          if (event.target === event.currentTarget) turn(event);
        }}
        onKeyDown={(event) => trapFocus({ event, containerRef: menuRef, onClose: close })}
      >
        <List className="modalOverlayMenu_list">{entries}</List>
        <div className="modalOverlayMenu_list">
          <button type="button" className="modalOverlayMenu_item" aria-label="Cancel" onClick={turn}>
            <strong>Cancel</strong>
          </button>
        </div>
      </div>
    </>
  );
}

export { ModalOverlayMenu as ModalOverlayMenuComponent };
