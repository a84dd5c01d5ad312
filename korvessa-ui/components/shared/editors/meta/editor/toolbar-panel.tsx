/*
 * Keeps one open flag for a toolbar button and the panel below it: the button flips the flag, and
 * the panel's children are mounted only while it is set, so state held inside them starts afresh
 * at each opening.
 */
import Button from "korvessa-ui/components/forms/fields/button";
import { clsx } from "korvessa-vendor/clsx";
import { useState } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";
import { keepSelection } from "./toolbar-button";
import { useOutside } from "./use-outside";

type Props = Readonly<{
  label: string;
  icon: ReactNode;
  className?: string;
  isActive?: boolean;
  children: ReactNode;
}>;

/** A button that opens a panel below it. */
export function ToolbarPanel({ label, icon, className, isActive, children }: Props) {
  const [isOpen, setIsOpen] = useState(false);
  // The ref sits on the holder around button and panel. Were the button outside it, the press
  // would close the panel and the click after it would open it again.
  const elementRef = useOutside<HTMLDivElement>(isOpen, () => setIsOpen(false));
  return (
    <div ref={elementRef} className={clsx("editor-panel-holder", className)}>
      <Button
        isAppButton
        type="button"
        className={clsx("editor-button", isActive && "active")}
        icon={icon}
        title={label}
        aria-label={label}
        aria-expanded={isOpen}
        onMouseDown={keepSelection}
        onClick={() => setIsOpen(!isOpen)}
      />
      {isOpen && (
        <div className="editor-panel" role="group" aria-label={label}>
          {children}
        </div>
      )}
    </div>
  );
}
