/*
 * Draws a native textarea by way of `useElement`, with the class `input` after the caller's own. A
 * null value becomes the empty string, since React warns of null; undefined leaves the field
 * uncontrolled.
 */
import { useElement } from "korvessa-ui/components/forms/inputs/element";
import type { FormNotes, ReportsText } from "korvessa-ui/components/forms/inputs/element";
import { clsx } from "korvessa-vendor/clsx";
import type { ComponentProps } from "korvessa-vendor/react";

export type TextAreaProps = Omit<ComponentProps<"textarea">, "onChange" | "onBlur" | "value"> &
  ReportsText &
  FormNotes &
  Readonly<{ value?: string | null | undefined; "data-cy"?: string | undefined }>;

export const TextArea = ({ className, value, ...rest }: TextAreaProps) => (
  <textarea {...useElement(rest)} className={clsx(className, "input")} value={value === null ? "" : value} />
);
