/*
 * Draws an icon button with optional content; the class is set after the passed props, so a
 * className from the caller has no effect.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { clsx } from "korvessa-vendor/clsx";
import type { ComponentProps, ReactNode } from "korvessa-vendor/react";

/**
 * The native content attribute is a string, so it is left out to allow nodes here.
 */
type Props = Omit<ComponentProps<"button">, "content"> &
  Readonly<{ active?: boolean | undefined; iconStyleClass: string; content?: ReactNode }>;

/** A small button beside what somebody has written. */
export const ResultControlButton = ({ active = false, iconStyleClass, content, ...rest }: Props) => (
  <button type="button" {...rest} className={clsx("flexcard_result-control", active && "m-active")}>
    <Icon name={`far ${iconStyleClass}`} />
    {content && <span className="flexcard_result-control-content">{content}</span>}
  </button>
);
