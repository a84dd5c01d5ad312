/*
 * Chooses between the two steps of a password reset inside one frame. Without a token it shows the
 * form that requests a link; with one it passes the token on to be checked and a new password to
 * be chosen. Both steps are handed the same form props from outside.
 */
import type { NewPassword } from "korvessa-ui/components/accounts/reset-password";
import { EventName } from "korvessa-ui/components/signin/event-name";
import { AskForLink } from "korvessa-ui/components/widgets/recover-password/ask-for-link";
import type { Address } from "korvessa-ui/components/widgets/recover-password/ask-for-link";
import { ChoosePassword } from "korvessa-ui/components/widgets/recover-password/choose-password";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";

/** One form for both: which fields it has depends on the link. */
export type PasswordValues = Address & NewPassword;

type Props = WidgetViewProps<"RecoverPassword"> &
  Pick<
    FormProps<PasswordValues>,
    "handleSubmit" | "submitting" | "pristine" | "submitSucceeded" | "submitFailed" | "error" | "errors"
  > &
  Readonly<{
    /** From the link in the mail. */
    token?: string | undefined;
    /**
     * Optional for both steps, with different results: the request form leaves out its way back,
     * while the other step falls back on the general login URL.
     */
    loginPageRoute?: string | undefined;
    /**
     * Wrapped in a function below, so the password form has something to call even when this is
     * missing.
     */
    onReturnTo?: (() => void) | undefined;
  }>;

/** Helps members who have forgotten their password: sends them a link, and is where it leads. */
const RecoverPasswordWidget = styleNames()((props: Props) => (
  <WidgetFrame styleName={props.styleName} tagName={props.tagName}>
    <EventName />
    {props.token === undefined ? (
      <AskForLink {...props} />
    ) : (
      <ChoosePassword
        {...props}
        token={props.token}
        signinUrl={props.loginPageRoute ?? getUrl("LOGIN")}
        onReturnTo={() => props.onReturnTo?.()}
      />
    )}
  </WidgetFrame>
));

export default RecoverPasswordWidget;
