import { Button as ButtonInput } from "korvessa-ui/components/forms/inputs/button";
import type { ButtonProps } from "korvessa-ui/components/forms/inputs/button";
import { Icon } from "korvessa-ui/components/shared/icon";
import { clsx } from "korvessa-vendor/clsx";
import type { ReactNode } from "korvessa-vendor/react";

type Props = ButtonProps &
  Readonly<{
    buttonStyle?: string;
    buttonStyles?: readonly string[];
    /** The name of a font icon, or an element. */
    icon?: ReactNode;
    iconStyle?: string;
    /** The button looks as its class says, and has none of the form kit's looks. */
    isAppButton?: boolean;
    label?: ReactNode;
    /** Only shown: a click still counts. */
    loading?: boolean;
  }>;

export function Button({
  buttonStyle = "",
  buttonStyles = [],
  className = "",
  children,
  icon,
  iconStyle = "far",
  isAppButton = false,
  label,
  loading = false,
  ...rest
}: Props) {
  if (Array.isArray(buttonStyle)) throw new Error("Prop `buttonStyle` should not be an array.");
  const styles = [buttonStyle, ...buttonStyles].filter(Boolean).map((style) => `button--${style}`);
  const look = [className, "button", ...styles, loading && "m-loading"];
  return (
    <ButtonInput {...rest} className={isAppButton ? className : clsx(look)}>
      {typeof icon === "string" ? icon && <Icon name={`${iconStyle} fa-${icon}`} /> : icon}
      {label && <span>{label}</span>}
      {children}
    </ButtonInput>
  );
}
