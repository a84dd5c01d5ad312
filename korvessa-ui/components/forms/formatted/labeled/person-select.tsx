/*
 * Puts a person select in a form label.
 */
import { PersonSelect as PersonSelectField } from "korvessa-ui/components/forms/fields/person-select/person-select";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";
import type { ComponentProps } from "korvessa-vendor/react";

/**
 * Here disabled goes to the label; the field gets nothing but what input holds, so its own state
 * has to come from there.
 */
export const PersonSelect = adapter<ComponentProps<typeof PersonSelectField>>(
  ({ label, input, disabled, className }) => (
    <Label {...label} disabled={disabled} className={className}>
      <PersonSelectField {...input} />
    </Label>
  ),
);
