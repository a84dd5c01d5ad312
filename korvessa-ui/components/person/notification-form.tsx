/*
 * Draws the form in which members choose their notifications, the ways they are reached and
 * whether their profile is hidden. It keeps no values itself: fields are bound by their names, and
 * submitting is left to the caller's handler. What can be ticked depends on the features of the
 * community, on the staff organisation of the profile and on flags from the caller. The choices
 * bound to features stand in tables, so another one usually needs just an entry there.
 */
import { Field } from "korvessa-ui/components/forms/field";
import { Button } from "korvessa-ui/components/forms/fields/button/button";
import { LabeledCheckbox } from "korvessa-ui/components/forms/formatted/labeled/checkbox";
import { LabeledNumber } from "korvessa-ui/components/forms/formatted/labeled/number";
import FormAlert from "korvessa-ui/components/shared/form-alert";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import type { CommunityFeature } from "korvessa-utilities/constants/community-features";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { REMINDER_TIMES, TYPES } from "korvessa-utilities/constants/notifications";
import type { NotificationType } from "korvessa-utilities/constants/notifications";
import type { ReactNode, SyntheticEvent } from "korvessa-vendor/react";

type Props = Readonly<{
  error?: string | undefined;
  errors?: readonly string[] | undefined;
  submitting?: boolean | undefined;
  submitFailed?: boolean | undefined;
  styleName: StyleName;
  /** The member has a phone that can be sent messages. */
  isPushNotificationConfigured?: boolean | undefined;
  /**
   * This flag and the next decide whether the minutes before a reminder can be set. The form does
   * not read the checkboxes itself, so the caller has to keep both flags in step with them.
   */
  isMeetingReminderChecked?: boolean | undefined;
  isTradeShowReminderChecked?: boolean | undefined;
  /**
   * With an organisation id the member is also offered the news about leads.
   */
  profile?: Readonly<{ staffOrganizationId?: string | null | undefined }> | undefined;
  /** The event wants the profile to be in its lists. */
  cannotBeHidden?: boolean | undefined;
  /**
   * Comes from the caller, as the privacy setting need not lie under the communication preferences
   * like the other fields.
   */
  privacyFieldName: string;
  privacyHelpText?: string | undefined;
  change?: ((field: string, value: unknown) => void) | undefined;
  handleSubmit: (event?: SyntheticEvent<HTMLElement>) => void;
}>;

/**
 * Start of the path of each preference. "all" holds the single choices by type, whereas "email"
 * and "push" each hold a disableAll, where a tick means that nothing is sent.
 */
const PREFERENCES = "profile.membership.communicationPreferences";

/**
 * Without a feature the choice is offered in every community.
 */
type Choice = Readonly<{ type: NotificationType; label: string; feature?: CommunityFeature }>;

const { GAMIFICATION, LEAD_RETRIEVAL, MEETINGS_PRIVATE, TALK_NOW, TRADE_SHOW } = COMMUNITY_FEATURES;

/**
 * Shown in this order. The type is both the React key and the last part of the field's name, so it
 * must not occur twice.
 */
const MESSAGES: readonly Choice[] = [
  { type: TYPES.MESSAGE_PRIVATE, label: "Somebody writes to me" },
  { type: TYPES.MEETING_PRIVATE, label: "Somebody asks me for a meeting", feature: MEETINGS_PRIVATE },
  {
    type: TYPES.MEETING_PRIVATE_MEMBERSHIP_CHANGE,
    label: "Somebody answers my request for a meeting",
    feature: MEETINGS_PRIVATE,
  },
  { type: TYPES.TALK_NOW_MISSED_CALL, label: "I have missed a call", feature: TALK_NOW },
];

const OTHERS: readonly Choice[] = [
  { type: TYPES.GAMIFICATION_ACHIEVEMENT, label: "I have won points in the game", feature: GAMIFICATION },
];

/**
 * Kept apart from the others because two conditions apply: the feature has to be on, and the
 * member has to belong to the staff of an organisation.
 */
const LEADS: readonly Choice[] = [
  { type: TYPES.LEAD, label: "Our booth has a new lead", feature: LEAD_RETRIEVAL },
];

/**
 * The type ends up in the path of the saved value. Another type for the same label would therefore
 * read and write another preference.
 */
const Preference = ({ type, label }: Choice) => (
  <Field name={`${PREFERENCES}.all.${type}`} component={LabeledCheckbox} label={label} />
);

/**
 * Lies beside the checkboxes under "all" but holds a number of minutes, within the limits of
 * REMINDER_TIMES.
 */
const ReminderTime = ({ type }: Pick<Choice, "type">) => (
  <Field
    name={`${PREFERENCES}.all.${type}`}
    component={LabeledNumber}
    label="Minutes before"
    className="reminder-time"
    field={{ min: REMINDER_TIMES.MIN, max: REMINDER_TIMES.MAX, step: 5 }}
  />
);

type GroupProps = Readonly<{ title: string; styleName: StyleName; children: ReactNode }>;

/**
 * The title stands there twice: the legend names the group for screen readers, and the visible
 * heading is aria-hidden so that they do not read it again.
 */
const Group = ({ title, styleName, children }: GroupProps) => (
  <fieldset {...styleName("group")}>
    <legend className="unseen">{title}</legend>
    <h2 {...styleName("groupTitle")} aria-hidden>
      {title}
    </h2>
    {children}
  </fieldset>
);

/** What a member is told, on which ways, and whether others find them. */
export function NotificationForm({
  error,
  errors,
  submitting = false,
  submitFailed,
  styleName,
  isPushNotificationConfigured = false,
  isMeetingReminderChecked = false,
  isTradeShowReminderChecked = false,
  profile,
  cannotBeHidden = false,
  privacyFieldName,
  privacyHelpText,
  handleSubmit,
}: Props) {
  const community = useCommunity();
  // As long as there is no community, each feature counts as switched off. Of MESSAGES only the
  // first entry is then left, as it asks for no feature.
  const has = (feature: CommunityFeature | undefined): boolean =>
    !feature || (community?.isSomeFeatureEnabled(feature) ?? false);
  // Filtering only takes the field off the form; nothing here clears a value that was saved for it
  // earlier.
  const choices = (given: readonly Choice[]) =>
    given.filter(({ feature }) => has(feature)).map((choice) => <Preference key={choice.type} {...choice} />);
  // noValidate keeps the browser's own messages away, so errors appear through FormAlert and the
  // fields. During submission the button is disabled, which stops a second click from sending the
  // form again. The time fields need their flag, and the one for the trade show needs its feature
  // too. If the profile cannot be hidden, the privacy box stays visible but disabled, so its help
  // text can still be read.
  return (
    <form {...styleName("form")} noValidate onSubmit={handleSubmit} aria-busy={submitting}>
      <FormAlert submitFailed={submitFailed} error={error} errors={errors} />
      <Group title="Tell me when" styleName={styleName}>
        {choices(MESSAGES)}
        <Preference type={TYPES.MEETING_CANCELLED} label="A session of mine is cancelled" />
        <Preference type={TYPES.MEETING_PUBLIC_REMINDER} label="A session of mine begins soon" />
        {isMeetingReminderChecked && <ReminderTime type={TYPES.MEETING_REMINDER_TIME} />}
        {has(TRADE_SHOW) && (
          <Preference type={TYPES.VIRTUAL_TRADESHOW_REMINDER} label="The trade show opens soon" />
        )}
        {has(TRADE_SHOW) && isTradeShowReminderChecked && (
          <ReminderTime type={TYPES.VIRTUAL_TRADESHOW_REMINDER_TIME} />
        )}
        {choices(OTHERS)}
        {profile?.staffOrganizationId && choices(LEADS)}
      </Group>
      <Group title="Outside of the app" styleName={styleName}>
        <Field
          name={`${PREFERENCES}.email.disableAll`}
          component={LabeledCheckbox}
          label="Send me no e-mails"
        />
        {isPushNotificationConfigured && (
          <Field
            name={`${PREFERENCES}.push.disableAll`}
            component={LabeledCheckbox}
            label="Send nothing to my phone"
          />
        )}
      </Group>
      <Group title="Privacy" styleName={styleName}>
        <Field
          name={privacyFieldName}
          component={LabeledCheckbox}
          label="Hide my profile from other members"
          helpText={privacyHelpText}
          disabled={cannotBeHidden}
        />
      </Group>
      <div className="form-actions">
        <Button
          {...styleName("button")}
          isAppButton
          label="Save"
          loading={submitting}
          disabled={submitting}
        />
      </div>
    </form>
  );
}
