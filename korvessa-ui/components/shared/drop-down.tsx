import type { PartProps } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import { useEffect, useId, useRef, useState } from "korvessa-vendor/react";
import type { FocusEvent, KeyboardEvent, ReactNode } from "korvessa-vendor/react";

type Props = Readonly<{
  /** What stands on the button. */
  label: ReactNode;
  /** The button's name where its content does not say it. */
  title?: string | undefined;
  /** The looks of the element around both, of the button and of the list. */
  parts: Readonly<{ around: PartProps; button: PartProps; list: PartProps }>;
  /** Another element than that of a list's entry stands around both. */
  As?: "div" | "li";
  /** The entries of the list. */
  children: ReactNode;
  "data-cy"?: string;
}>;

const STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

/**
 * A list that opens under its button. Arrows lead through it, Escape goes back to the button, and whoever leaves it, with
 * the pointer's click or the keyboard, closes it.
 */
export function DropDown({ label, title, parts, As = "li", children, "data-cy": dataCy }: Props) {
  const [isOpen, setIsOpen] = useState(false);
  const aroundRef = useRef<HTMLElement | null>(null);
  const listRef = useRef<HTMLUListElement>(null);
  const buttonRef = useRef<HTMLButtonElement>(null);
  const listId = useId();

  useEffect(() => {
    if (!isOpen) return undefined;
    const leave = ({ target }: PointerEvent): void => {
      if (!(target instanceof Node && aroundRef.current?.contains(target))) setIsOpen(false);
    };
    document.addEventListener("pointerdown", leave);
    return () => document.removeEventListener("pointerdown", leave);
  }, [isOpen]);

  const entries = (): HTMLElement[] => [
    ...(listRef.current?.querySelectorAll<HTMLElement>("a, button") ?? []),
  ];
  const press = (event: KeyboardEvent): void => {
    if (event.key === "Escape" && isOpen) {
      event.stopPropagation();
      setIsOpen(false);
      buttonRef.current?.focus();
    }
    const step = STEPS[event.key];
    if (!step) return;
    event.preventDefault();
    setIsOpen(true);
    // The list is drawn by then.
    requestAnimationFrame(() => {
      const all = entries();
      const at = all.findIndex((entry) => entry === document.activeElement);
      all.at(at < 0 && step < 0 ? -1 : (at + step) % all.length)?.focus();
    });
  };
  /** The list goes, and must not take a visible focus with it. What an entry opens may ask for the focus later. */
  const choose = (): void => {
    if (listRef.current?.querySelector(":focus-visible")) buttonRef.current?.focus();
    setIsOpen(false);
  };
  const blur = ({ relatedTarget }: FocusEvent): void => {
    if (relatedTarget instanceof Node && !aroundRef.current?.contains(relatedTarget)) setIsOpen(false);
  };
  return (
    <As
      {...parts.around}
      ref={(element: HTMLElement | null) => {
        aroundRef.current = element;
      }}
      onKeyDown={press}
      onBlur={blur}
    >
      <button
        {...parts.button}
        ref={buttonRef}
        type="button"
        title={title}
        aria-expanded={isOpen}
        aria-controls={listId}
        data-cy={dataCy}
        onClick={() => setIsOpen(!isOpen)}
      >
        {label}
      </button>
      <ul {...parts.list} id={listId} ref={listRef} hidden={!isOpen} onClick={choose}>
        {children}
      </ul>
    </As>
  );
}
