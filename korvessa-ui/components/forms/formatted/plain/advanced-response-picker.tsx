/*
 * Draws the response picker without a Label around it.
 */
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { AdvancedResponsePicker } from "korvessa-ui/components/shared/advanced-response-picker";
import { omit } from "korvessa-vendor/lodash";
import type { ComponentProps } from "korvessa-vendor/react";

/**
 * The label's properties go in first without their value, which would otherwise show whenever
 * input has none.
 */
export const PlainAdvancedResponsePicker = adapter<ComponentProps<typeof AdvancedResponsePicker>>(
  ({ label, input }) => <AdvancedResponsePicker {...omit(label, "value")} {...input} />,
);
