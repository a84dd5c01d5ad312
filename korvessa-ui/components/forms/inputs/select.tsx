/*
 * Draws a native select whose attributes and handlers come from `useElement`. A null value becomes
 * the empty string; undefined passes through, and React then leaves the choice to the browser.
 */
import { useElement } from "korvessa-ui/components/forms/inputs/element";
import type { FormNotes, ReportsText } from "korvessa-ui/components/forms/inputs/element";
import type { ComponentProps } from "korvessa-vendor/react";

export type SelectProps = Omit<ComponentProps<"select">, "onChange" | "onBlur" | "value"> &
  ReportsText &
  FormNotes &
  Readonly<{ value?: string | number | null | undefined; "data-cy"?: string | undefined }>;

export const Select = ({ value, ...rest }: SelectProps) => (
  <select {...useElement(rest)} value={value === null ? "" : value} />
);
