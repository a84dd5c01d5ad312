import { clsx } from "korvessa-vendor/clsx";
import { memo } from "korvessa-vendor/react";
import type { ButtonHTMLAttributes } from "korvessa-vendor/react";

export type ButtonProps = ButtonHTMLAttributes<HTMLButtonElement> &
  Readonly<{ "data-m"?: string | undefined; "data-cy"?: string | undefined }>;

/** Without a type it submits its form, as the browser's own buttons do. */
export const Button = memo(function Button({ className, disabled = false, ...rest }: ButtonProps) {
  return <button {...rest} className={clsx(className, disabled && "m-disabled")} disabled={disabled} />;
});

export default Button;
