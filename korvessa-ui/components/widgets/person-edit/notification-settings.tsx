/*
 * Wires the notification form for a member's own settings to the saving of them. A submit passes
 * through handleSubmit to save, which first compares the typed preferences with those of the
 * profile prop, reports a difference to analytics, and then hands the values to saveForm. A
 * failure is shown as a notice and thrown on to the form. The remaining form props go through to
 * NotificationForm untouched.
 */
import { saveForm } from "korvessa-ui/components/people/edit/helpers";
import type { PersonFormValues } from "korvessa-ui/components/people/edit/helpers";
import { NotificationForm } from "korvessa-ui/components/person/notification-form";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { showFailed } from "korvessa-ui/notifications/notices";
import type { AppDispatch } from "korvessa-ui/store-state";
import { whyFailed } from "korvessa-ui/util/why-failed";
import { sendEventToAnalytics } from "korvessa-utilities/common/google-analytics";
import { memberOf } from "korvessa-utilities/common/operation";
import { NOTIFICATION_ANALYTICS_ACTIONS, TYPES } from "korvessa-utilities/constants/notifications";

/**
 * Taken from the signature of saveForm, so that the props asked for here and the object that save
 * passes on cannot drift apart.
 */
type SaveContext = Parameters<typeof saveForm>[2];

type Props = Pick<
  FormProps<PersonFormValues>,
  "error" | "errors" | "submitFailed" | "submitting" | "handleSubmit" | "change"
> &
  SaveContext &
  Readonly<{
    styleName: StyleName;
    profile: RecordIn<"people-profiles">;
    membership?: Readonly<{ cannotBeHidden?: boolean | undefined }> | undefined;
    isPushNotificationConfigured?: boolean;
    isMeetingReminderChecked?: boolean;
    isTradeShowReminderChecked?: boolean;
  }>;

/**
 * The typed values and the stored record keep the preferences under the same path, so one reader
 * serves both; hence the untyped argument.
 */
const preferencesOf = (profile: unknown): unknown =>
  memberOf(memberOf(memberOf(profile, "membership"), "communicationPreferences"), "all");

/** Whether somebody now wants to hear of other things than before. */
const wantsOthers = (values: PersonFormValues, profile: unknown): boolean => {
  const [next, old] = [values.profile, profile].map(preferencesOf);
  // The comparison is strict: a type that is undefined on one side and false on the other counts
  // as changed. One differing type is enough.
  return Object.values(TYPES).some((type) => memberOf(next, type) !== memberOf(old, type));
};

/** What a member is told, and who finds them. */
const NotificationSettings = withElementQueries({ defer: true })(({
  handleSubmit,
  user,
  photo,
  profilePhoto,
  saveValues,
  membership,
  profile,
  ...form
}: Props) => {
  const save = async (values: PersonFormValues, dispatch: AppDispatch): Promise<void> => {
    try {
      // A change of the privacy field alone goes on to the save without an event.
      if (wantsOthers(values, profile))
        sendEventToAnalytics(NOTIFICATION_ANALYTICS_ACTIONS.PREFERENCES_CHANGED, {
          communityId: profile.communityId,
        });
      await saveForm(values, dispatch, { user, photo, profilePhoto, saveValues });
    } catch (error) {
      showFailed(`An error occurred: ${whyFailed(error)}`);
      // Without this the promise given to handleSubmit would resolve, and the form would take the
      // failed save for a successful one.
      throw error;
    }
  };
  return (
    <NotificationForm
      {...form}
      profile={profile}
      cannotBeHidden={membership?.cannotBeHidden}
      privacyFieldName="profile.membership._isHidden"
      privacyHelpText={
        membership?.cannotBeHidden ? "Event host configured your profile to be not hideable." : undefined
      }
      handleSubmit={handleSubmit(save)}
    />
  );
});

export default NotificationSettings;
