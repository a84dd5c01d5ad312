/*
 * Draws a switch that is on for true or the text "true" and off for all else, including "false"
 * and null.
 */
import { SwitchInput } from "korvessa-ui/components/forms/inputs/switch";
import type { SwitchInputProps } from "korvessa-ui/components/forms/inputs/switch";

type Props = Omit<SwitchInputProps, "value"> & Readonly<{ value?: boolean | string | null | undefined }>;

/** Older settings hold the text "true". */
export const Switch = ({ value, ...rest }: Props) => (
  <SwitchInput {...rest} checked={value === true || value === "true"} />
);
