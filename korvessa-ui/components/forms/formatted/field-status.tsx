import { errorText } from "korvessa-ui/components/forms/error-text";
import type { FormMeta } from "korvessa-ui/components/forms/field";
import type { ReactNode } from "korvessa-vendor/react";

export type FieldStatusProps = Pick<FormMeta, "touched" | "valid" | "invalid" | "error"> &
  Readonly<{
    id?: string | undefined;
    silent?: boolean | undefined;
    /** Said of a field that is right. */
    success?: ReactNode;
    showOnlyErrors?: boolean | undefined;
  }>;

/** Says below a field what is wrong with it, as soon as somebody has been there. */
export function FieldStatus({
  id,
  touched,
  silent,
  valid,
  invalid,
  success,
  error,
  showOnlyErrors,
}: FieldStatusProps) {
  if (!touched || silent) return null;
  if (invalid)
    return (
      <i id={id} className="input-message" role="alert">
        {errorText(error)}
      </i>
    );
  return valid ? <i className="input-message">{showOnlyErrors ? null : success}</i> : null;
}
