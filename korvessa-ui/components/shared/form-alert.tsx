/*
 * Decides which one message block stands over a form and draws it. `chooseAlert` turns the form's
 * state into a kind and its messages, or into nothing, and then no element is drawn. Success goes
 * out with the role of a status, warnings and errors with that of an alert.
 */
import { clsx } from "korvessa-vendor/clsx";
import type { ReactNode } from "korvessa-vendor/react";

type Props = Readonly<{
  successMessage?: ReactNode;
  warningMessage?: ReactNode;
  /** What is wrong with the form as a whole, once it was sent. */
  error?: ReactNode;
  errors?: readonly ReactNode[] | undefined;
  /** Somebody has changed the form. */
  dirty?: boolean | undefined;
  submitFailed?: boolean | undefined;
  noIcon?: boolean | undefined;
  className?: string | undefined;
}>;

type Alert = Readonly<{ kind: string; messages: readonly ReactNode[] }>;

function chooseAlert(form: Props): Alert | undefined {
  const { successMessage, warningMessage, error, errors = [], dirty, submitFailed } = form;
  if (successMessage) return { kind: "m-success", messages: [successMessage] };
  if (warningMessage) return { kind: "m-warning", messages: [warningMessage] };
  // The form's own error waits for a failed submit, the list for a changed form: three `errors` on
  // an untouched form show nothing.
  if (!(submitFailed && error) && !(dirty && errors.length > 0)) return undefined;
  // A single `error` takes the place of the whole list.
  return { kind: "m-error", messages: error ? [error] : errors };
}

/** Says over a form what has become of it. */
export default function FormAlert(form: Props) {
  const alert = chooseAlert(form);
  if (!alert) return null;
  const className = clsx("form-alert", alert.kind, form.className, form.noIcon && "no-icon");
  return (
    <div className={className} role={alert.kind === "m-success" ? "status" : "alert"}>
      {alert.messages.map((message, index) => (
        <p key={index} className="form-alert_message">
          {message}
        </p>
      ))}
    </div>
  );
}
