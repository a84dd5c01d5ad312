import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { toEntries } from "korvessa-ui/components/shared/menu-entries";
import { getFocusableElements, trapFocus } from "korvessa-utilities/common/accessibility";
import type { PopoverProps } from "korvessa-vendor/antd";
import { cloneElement, Suspense, useEffect, useEffectEvent, useRef, useState } from "korvessa-vendor/react";
import type { HTMLAttributes, PropsWithChildren, ReactElement, Ref } from "korvessa-vendor/react";

const Popover = lazyPart(() => import("korvessa-ui/components/shared/kit/popover"));

type TriggerProps = HTMLAttributes<HTMLElement> & Readonly<{ ref?: Ref<HTMLElement> }>;

type Props = Omit<PopoverProps, "children" | "content" | "onOpenChange"> &
  Readonly<{
    /** What opens the pop-over. */
    children: ReactElement<TriggerProps>;
    /** An element whose children are the entries of the menu. */
    content: ReactElement<PropsWithChildren>;
    /** Learns of each wish to open or close it. */
    onVisibilityChange?: ((isOpen: boolean) => void) | undefined;
    /** Whether the entries go when they are hidden. */
    destroyTooltipOnHide?: boolean;
  }>;

const OPENING_KEYS = ["Enter", " "];

/** Leads to the first entry as soon as there is one: the code of some comes when their menu is first opened. */
function focusFirst(container: HTMLElement): void {
  const focus = (): boolean => {
    const [first] = getFocusableElements(container);
    first?.focus();
    return first !== undefined;
  };
  if (focus()) return;
  const watch = new MutationObserver(() => {
    if (focus()) watch.disconnect();
  });
  watch.observe(container, { childList: true, subtree: true });
}

/** Hears every key while the menu is open. */
function useKeys(isOpen: boolean, onKey: (event: KeyboardEvent) => void): void {
  const press = useEffectEvent(onKey);
  useEffect(() => {
    if (!isOpen) return undefined;
    const listen = (event: KeyboardEvent): void => press(event);
    document.addEventListener("keydown", listen);
    return () => document.removeEventListener("keydown", listen);
  }, [isOpen]);
}

/**
 * A menu in a pop-over. Who opens it with the keyboard is led into it and stays there until an entry is chosen, or
 * Escape leads back; the mouse leaves the focus where it is. The component kit's part of it comes with the first use.
 */
export function PopoverWithFocusTrap({
  children: trigger,
  content,
  trigger: kinds = "click",
  open,
  onVisibilityChange,
  afterOpenChange,
  destroyTooltipOnHide = true,
  ...popover
}: Props) {
  const [isOpenHere, setIsOpenHere] = useState(false);
  const [isUsed, setIsUsed] = useState(false);
  const [isByKeyboard, setIsByKeyboard] = useState(false);
  const [isPointedAt, setIsPointedAt] = useState(false);
  const [triggerElement, setTriggerElement] = useState<HTMLElement | null>(null);
  const contentRef = useRef<HTMLDivElement>(null);
  const isOpen = open ?? isOpenHere;
  const opensOnHover = [kinds].flat().includes("hover");

  const close = (): void => {
    setIsByKeyboard(false);
    setIsPointedAt(false);
    setIsOpenHere(false);
    onVisibilityChange?.(false);
  };
  const change = (next: boolean): void => {
    if (!next && !(opensOnHover && isPointedAt)) return close();
    setIsOpenHere(true);
    onVisibilityChange?.(next);
  };
  const focusTrigger = (): void => {
    const button = triggerElement?.matches("button") ? null : triggerElement?.querySelector("button");
    (button ?? triggerElement)?.focus();
  };
  const leave = (): void => {
    close();
    setTimeout(focusTrigger);
  };
  /** The entry goes with the menu, and must not take the focus with it. What it opens may ask for the focus later. */
  const choose = (): void => {
    if (isByKeyboard) focusTrigger();
    close();
  };
  useKeys(isOpen, (event) => {
    if (isByKeyboard || event.key === "Escape")
      trapFocus({ event, containerRef: contentRef, onClose: leave });
  });

  const begin = (): void => {
    setIsUsed(true);
    change(true);
  };
  const { onKeyDown } = trigger.props;
  const drawn = cloneElement(trigger, {
    ref: setTriggerElement,
    onKeyDown(event) {
      onKeyDown?.(event);
      if (OPENING_KEYS.includes(event.key)) setIsByKeyboard(true);
    },
    ...(!isUsed && { [opensOnHover ? "onMouseEnter" : "onClick"]: begin }),
  });
  if (!isUsed) return drawn;
  return (
    <Suspense fallback={drawn}>
      <Popover
        {...popover}
        open={isOpen}
        onOpenChange={change}
        trigger={kinds}
        destroyOnHidden={destroyTooltipOnHide}
        afterOpenChange={(isShown) => {
          afterOpenChange?.(isShown);
          if (isShown && isByKeyboard && contentRef.current) focusFirst(contentRef.current);
        }}
        content={
          <div
            ref={contentRef}
            onMouseEnter={() => setIsPointedAt(true)}
            onMouseLeave={() => setIsPointedAt(false)}
          >
            {cloneElement(content, {}, toEntries(content.props.children, choose))}
          </div>
        }
      >
        {drawn}
      </Popover>
    </Suspense>
  );
}
