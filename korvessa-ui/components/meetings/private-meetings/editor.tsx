/*
 * Leads through choosing people, a time and the details, with the current step in local state and
 * the answers in the form. A choice of time is written to the form, and useChosenSlot reads it
 * back and derives the slot that the summary, the time step and the details receive. The slot and
 * the invited people also decide which steps can be reached. The details are finally submitted
 * through the form's handleSubmit with the send function of the caller.
 */
import type TimeSlotSet from "korvessa-collections/models/meetings/time-slot-set";
import { ForAttendees } from "korvessa-ui/components/meetings/private-meetings/for-attendees";
import {
  busyTimes,
  CALENDAR_STEP,
  DETAILS_STEP,
  fromFormStart,
  overlaps,
  RECIPIENTS_STEP,
  TIME_STEP,
  toFormStart,
} from "korvessa-ui/components/meetings/private-meetings/helpers";
import type { ChosenSlot, Step } from "korvessa-ui/components/meetings/private-meetings/helpers";
import { Recipients } from "korvessa-ui/components/meetings/private-meetings/recipients";
import { TimeStep } from "korvessa-ui/components/meetings/private-meetings/time-step";
import type { TimeStepProps } from "korvessa-ui/components/meetings/private-meetings/time-step";
import FormAlert from "korvessa-ui/components/shared/form-alert";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { Details } from "korvessa-ui/containers/meetings/private-meetings/details";
import { RecipientsPicker } from "korvessa-ui/containers/meetings/private-meetings/recipients-picker";
import type { Community } from "korvessa-ui/contexts/community";
import { useFormValue } from "korvessa-ui/hooks/use-form-value";
import { textOf } from "korvessa-utilities/common/operation";
import { SHORT_WEEKDAY } from "korvessa-utilities/common/date-time/date-format";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { Suspense, useMemo, useState } from "korvessa-vendor/react";

const Steps = lazyPart(() => import("korvessa-ui/components/shared/kit/steps"));

/**
 * The order matters: positions in this list are what the step bar shows and reports back. The
 * calendar has no entry, since it is a second view of the time step, whose position 1 is written
 * out below.
 */
const STEPS = [
  { key: RECIPIENTS_STEP, title: "People" },
  { key: TIME_STEP, title: "Time" },
  { key: DETAILS_STEP, title: "Details" },
] as const;

type Props = FormProps &
  Pick<TimeStepProps, "calendar" | "meetings" | "recipientMeetings" | "duration" | "recipientsIds"> &
  Readonly<{
    community: Community;
    timeSlotSets: readonly TimeSlotSet[];
    personId?: string | null | undefined;
    organizationProfile?: RecordIn<"organizations-profiles"> | undefined;
    allStaffBusyEvents?: readonly RecordIn<"meetings">[] | undefined;
    /** The meeting that is being edited, and where it takes place. */
    meeting?: RecordIn<"meetings"> | undefined;
    /**
     * Here it merely decides at which step the editor begins; the people themselves come from
     * recipientsIds.
     */
    recipientId?: string | undefined;
    location?: RecordIn<"resources-locations"> | undefined;
    send: (values: Readonly<Record<string, unknown>>) => Promise<unknown>;
    onCancel: () => void;
    styleName: StyleName;
  }>;

/**
 * The id is made of the set and the start, so the same choice gets the same id each time: set "a"
 * with a start of 1000 milliseconds gives "a-1000". The set's values are written after the slot's
 * and replace them.
 */
const inSet = ({ _id, locationsIds = [] }: TimeSlotSet, slot: ChosenSlot): ChosenSlot => ({
  ...slot,
  _id: `${_id}-${slot.startsAtInTimeZone.valueOf()}`,
  timeSlotSetId: _id,
  locationsIds,
});

/** The chosen time is kept in the form, so nothing is lost on the way between the steps. */
function useChosenSlot({
  community,
  duration,
  timeSlotSets,
}: Pick<Props, "community" | "duration" | "timeSlotSets">) {
  const startsAt = useFormValue("_startsAt");
  const setId = useFormValue("timeSlotSetId");
  // Date and time are taken out singly, so that the memo below depends on them and not on the
  // identity of the form's object.
  const [date, time] = [textOf(startsAt, "date"), textOf(startsAt, "time")];
  return useMemo((): ChosenSlot | undefined => {
    // A missing date, time or duration, or a duration of 0, means that no time is chosen, which
    // keeps the details closed.
    if (!date || !time || !duration) return undefined;
    // The form holds date and time as the community's clock shows them, so its time zone is needed
    // to find the moment.
    const start = community.getDateTimeInTimeZone(fromFormStart({ date, time }, community.timeZone));
    // Adding changes a moment in place. Without the clone the start would move too, and a meeting
    // of 30 minutes at 10:00 would both begin and end at 10:30.
    const endsAtInTimeZone = start.clone().add(duration, "minutes");
    const chosen = { duration, startsAtInTimeZone: start, endsAtInTimeZone };
    // The set named in the form goes first. If it has slots of 30 minutes, allows no custom
    // duration and the duration is now 45, the result is undefined and a time must be chosen
    // again.
    const set = timeSlotSets.find(({ _id }) => _id === setId);
    // The slots of another length begin at other times.
    if (set) return set.duration === duration || set.allowCustomDuration ? inSet(set, chosen) : undefined;
    // With no known set in the form, one is sought that has the same duration and a slot beginning
    // at exactly this moment. The first match wins, so the order of the sets counts.
    const fitting = timeSlotSets.find(
      (each) =>
        each.duration === duration &&
        each.timeSlots(community, start).some(({ startsAtInTimeZone }) => startsAtInTimeZone.isSame(start)),
    );
    // A time that fits no set is still a valid choice. It then has neither an id nor a slot set.
    return fitting ? inSet(fitting, chosen) : chosen;
  }, [community, date, time, duration, setId, timeSlotSets]);
}

/**
 * The summary shows the invited people but removes from recipientsIds, so the member's own id, if
 * it is in there, survives a removal. The last invited person can't be removed here.
 */
type SummaryProps = Pick<Props, "recipientsIds" | "change" | "styleName"> &
  Readonly<{
    /** Those of them who are asked to come. */
    invited: readonly string[];
    timeSlot: ChosenSlot | undefined;
    /**
     * A clash just adds a warning to the summary; the buttons do not depend on it.
     */
    isTaken: boolean;
  }>;

/** With whom, and when: what has been chosen so far. */
function Summary({ recipientsIds, invited, timeSlot, isTaken, change, styleName }: SummaryProps) {
  const format = useDateTimeFormatter({ defaultDateFormat: SHORT_WEEKDAY });
  return (
    <div {...styleName("summary")}>
      <Recipients
        styleName={styleName}
        recipientsIds={invited}
        onDeleteEnabled={invited.length > 1}
        onRemoveRecipient={(id) =>
          change(
            "recipientsIds",
            recipientsIds.filter((each) => each !== id),
          )
        }
      />
      {/* There from the beginning: else the free times would move away from under a finger. */}
      <p {...styleName("summaryTime")}>
        {timeSlot ? (
          <>
            {format(timeSlot.startsAtInTimeZone, { showDate: true })},{" "}
            {format(timeSlot.startsAtInTimeZone, { showTime: true, showTimeZone: false })} –{" "}
            {format(timeSlot.endsAtInTimeZone, { showTime: true })}
          </>
        ) : (
          "No time has been chosen yet"
        )}
        {isTaken && (
          <span className="t-warning" role="status">
            Somebody has another meeting then.
          </span>
        )}
      </p>
    </div>
  );
}

const VIEWS = [
  [TIME_STEP, "Free times"],
  [CALENDAR_STEP, "Calendar"],
] as const;

/** The step of the time, with the ways on and back. */
function TimePage({ goTo, ...props }: TimeStepProps & Readonly<{ goTo: (step: Step) => void }>) {
  // These are read here for the buttons, while the props go on to the time step whole.
  const { showsCalendar, timeSlot, styleName } = props;
  return (
    <>
      <div {...styleName("timeViews")} role="group" aria-label="View">
        {VIEWS.map(([step, text]) => {
          // Both sides are booleans, so one button is pressed at a time: with showsCalendar false,
          // "Free times" compares false with false and is marked, and "Calendar" compares false
          // with true and is not.
          const isShown = showsCalendar === (step === CALENDAR_STEP);
          return (
            <button
              key={step}
              type="button"
              aria-pressed={isShown}
              className={isShown ? "m-active" : undefined}
              onClick={() => goTo(step)}
            >
              {text}
            </button>
          );
        })}
      </div>
      <TimeStep {...props} />
      <div className="form-actions">
        <button
          type="button"
          {...styleName("button")}
          disabled={!timeSlot}
          onClick={() => goTo(DETAILS_STEP)}
          data-cy="time-done"
        >
          Continue
        </button>
        <button type="button" {...styleName("button", "m-tertiary")} onClick={() => goTo(RECIPIENTS_STEP)}>
          Back
        </button>
      </div>
    </>
  );
}

/** Arranges a private meeting step by step: with whom, when, and about what. */
export const PrivateMeetingEditor = ForAttendees()(function PrivateMeetingEditor(props: Props) {
  const {
    community,
    personId,
    calendar,
    timeSlotSets,
    recipientsIds,
    duration,
    meeting,
    location,
    recipientId,
  } = props;
  const { organizationProfile, styleName, change, handleSubmit, pristine, send, onCancel } = props;
  const { submitting, submitSucceeded } = props;
  const timeSlot = useChosenSlot({ community, duration, timeSlotSets });
  // The member may be among the recipients but does not count as invited. Somebody who is alone in
  // the list therefore can't get on to the time.
  const invited = useMemo(() => recipientsIds.filter((id) => id !== personId), [recipientsIds, personId]);
  // An existing meeting, a given recipient or an organization already says with whom, so the first
  // step is passed over.
  const isWithKnown = Boolean(meeting ?? recipientId ?? organizationProfile);
  // React reads the initial value at the first drawing only. A meeting or recipient that arrives
  // later does not move the step.
  const [step, setStep] = useState<Step>(isWithKnown ? TIME_STEP : RECIPIENTS_STEP);

  // These conditions disable entries of the step bar. The details need people and a time, so
  // losing the chosen time closes them again.
  const isOpen: Readonly<Record<string, boolean>> = {
    [RECIPIENTS_STEP]: true,
    [TIME_STEP]: invited.length > 0,
    [DETAILS_STEP]: invited.length > 0 && timeSlot !== undefined,
  };
  // Once it is sent, the meeting itself takes the time.
  const isTaken =
    !submitting &&
    !submitSucceeded &&
    busyTimes(props, meeting?._id).some((busy) => timeSlot && overlaps(timeSlot, busy));
  const isTime = step === TIME_STEP || step === CALENDAR_STEP;
  // Both views of the time give 1, because a search for the calendar would find nothing and return
  // -1. The details are found at 2.
  const current = isTime ? 1 : STEPS.findIndex(({ key }) => key === step);
  // The slot comes without an id, since inSet builds one when the choice is read back.
  const choose = (slot: Omit<ChosenSlot, "_id">): void => {
    // This is the counterpart of fromFormStart in useChosenSlot; both must use the same time zone,
    // or the time would shift on its way through the form.
    change("_startsAt", toFormStart(slot.startsAtInTimeZone, community.timeZone));
    // It is written even when undefined: otherwise the set of an earlier choice would remain and
    // be applied to the new time.
    change("timeSlotSetId", slot.timeSlotSetId);
  };
  // One step is drawn at a time, and the summary stands above each but the first. Leaving the
  // details leads back to the time when a meeting is edited, but gives up a new one, in line with
  // the form's labels "Back" and "Cancel". A click on "Time" in the step bar leads to the free
  // times, also from the calendar.
  return (
    <div {...styleName("form")} data-cy="private-meeting-form">
      <h1 {...styleName("title")}>{meeting ? "Edit meeting" : "New meeting"}</h1>
      <Suspense fallback={<div {...styleName("steps")} />}>
        <div {...styleName("steps")}>
          <Steps
            size="small"
            responsive={false}
            current={current}
            onChange={(place) => setStep(STEPS[place]?.key ?? step)}
            items={STEPS.map(({ key, title }) => ({ title, disabled: !isOpen[key] }))}
          />
        </div>
      </Suspense>
      <FormAlert {...props} />
      {step !== RECIPIENTS_STEP && (
        <Summary {...{ recipientsIds, invited, timeSlot, isTaken, change, styleName }} />
      )}
      {step === RECIPIENTS_STEP && (
        <RecipientsPicker
          styleName={styleName}
          recipientsIds={invited}
          onDone={() => invited.length > 0 && setStep(TIME_STEP)}
        />
      )}
      {isTime && (
        <TimePage
          {...props}
          {...{ calendar, community, timeSlotSets, duration, timeSlot, organizationProfile }}
          recipientsIds={invited}
          meetingId={meeting?._id}
          onChoose={choose}
          showsCalendar={step === CALENDAR_STEP}
          goTo={setStep}
        />
      )}
      {step === DETAILS_STEP && (
        <Details
          {...{ change, location, pristine, styleName, submitting, timeSlot }}
          disallowPrivateMeetingCustomLocations={community.disallowPrivateMeetingCustomLocations}
          disallowPrivateMeetingReservableLocations={community.disallowPrivateMeetingReservableLocations}
          recipientsIds={invited}
          isEditing={Boolean(meeting)}
          submit={handleSubmit(send)}
          goBack={meeting ? () => setStep(TIME_STEP) : onCancel}
        />
      )}
    </div>
  );
});
