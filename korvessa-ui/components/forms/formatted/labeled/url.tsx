/*
 * Puts a URL field in a form label.
 */
import { Url as UrlField } from "korvessa-ui/components/forms/fields/url";
import type { UrlProps } from "korvessa-ui/components/forms/fields/url";
import { adapter } from "korvessa-ui/components/forms/formatted/adapter";
import { Label } from "korvessa-ui/components/forms/formatted/labeled/label";

/**
 * The placeholder stands before the spread, so it is a default that one in input replaces.
 */
export const Url = adapter<UrlProps>(({ label, input, className, placeholder }) => (
  <Label {...label} className={className}>
    <UrlField placeholder={placeholder} {...input} />
  </Label>
));
