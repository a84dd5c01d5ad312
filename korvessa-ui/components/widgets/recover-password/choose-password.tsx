/*
 * Has the server check the token from the link before the form for a new password appears. An
 * error offers another try, no answer yet shows the loading state, and only an isValid of exactly
 * true counts as valid.
 */
import ResetPasswordForm from "korvessa-ui/components/accounts/reset-password";
import { Loading } from "korvessa-ui/components/shared/loading";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { useCallback, useEffect } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

type Props = Omit<ComponentProps<typeof ResetPasswordForm>, "isValid" | "email">;

/** Where the link from the mail leads. It may have been used, or be older than a day. */
export function ChoosePassword(props: Props) {
  const { token } = props;
  const { call, data, error } = useMethod("users/resetPassword#validateToken");
  // The rejection is swallowed here because the hook's error already drives the view. Being tied
  // to the token, a new link is checked again.
  const ask = useCallback(() => void call({ token }).catch(() => undefined), [call, token]);
  useEffect(ask, [ask]);
  if (error)
    return (
      <div className="sign-in-form" role="alert">
        <p>Your link could not be checked.</p>
        <button type="button" className="sign-in-button m-small" onClick={ask}>
          Try again
        </button>
      </div>
    );
  if (!data) return <Loading />;
  return (
    <ResetPasswordForm
      {...props}
      isValid={memberOf(data, "isValid") === true}
      email={textOf(data, "email")}
    />
  );
}
