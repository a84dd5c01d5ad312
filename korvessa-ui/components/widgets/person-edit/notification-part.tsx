/*
 * Wraps the notification settings in a redux form and works out what they need from the profile.
 * Whether push is configured follows from the member's playerIds, where a missing list counts as
 * empty. The two reminder flags are read from the form's current values, so they follow a tick
 * before it is saved.
 */
import type { PersonFormValues } from "korvessa-ui/components/people/edit/helpers";
import NotificationSettings from "korvessa-ui/components/widgets/person-edit/notification-settings";
import type { PartProps } from "korvessa-ui/components/widgets/person-edit/part-props";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import { useFormValue } from "korvessa-ui/hooks/use-form-value";
import { TYPES } from "korvessa-utilities/constants/notifications";

/**
 * Must match the nesting of the form's values, as notificationValues builds them; otherwise both
 * reminders would read as unticked.
 */
const CHOICES = "profile.membership.communicationPreferences.all";

type Props = Pick<PartProps, "profile" | "user" | "saveValues" | "styleName"> & FormProps<PersonFormValues>;

/** The choices as a form. Who is not reminded need not say how long ahead. */
export const NotificationPart = withReduxForm<PersonFormValues>({ form: "personNotificationsForm" })(
  ({ profile, ...props }: Props) => (
    <NotificationSettings
      {...props}
      profile={profile}
      membership={profile.membership}
      photo={profile.photo()}
      isPushNotificationConfigured={(profile.playerIds ?? []).length > 0}
      isMeetingReminderChecked={Boolean(useFormValue(`${CHOICES}.${TYPES.MEETING_PUBLIC_REMINDER}`))}
      isTradeShowReminderChecked={Boolean(useFormValue(`${CHOICES}.${TYPES.VIRTUAL_TRADESHOW_REMINDER}`))}
    />
  ),
);
