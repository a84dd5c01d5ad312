/*
 * Draws a button that leaves a form; its type "button" keeps the browser from submitting.
 */
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import type { ComponentProps } from "korvessa-vendor/react";

/**
 * The rest is not spread onto the button, so a property added here must also be handed on by name.
 */
type Props = Pick<
  ComponentProps<typeof Button>,
  "buttonStyle" | "className" | "disabled" | "title" | "label" | "onClick"
>;

/** Leaves a form without sending it. */
export const Cancel = ({ buttonStyle = "", className = "", title, label = "Cancel", ...rest }: Props) => (
  <Button
    buttonStyles={["tertiary", buttonStyle]}
    className={className}
    disabled={rest.disabled}
    title={title || "Cancel and go back"}
    label={label}
    onClick={rest.onClick}
    type="button"
    data-cy="cancel-btn"
  />
);
