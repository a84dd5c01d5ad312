/*
 * Works out what a private meeting's form begins with, for a new meeting or for one that is
 * edited, and puts together the wrappers around that form. `ForAttendees` hands `initialValues` to
 * `formInitialize`, while `withChoice` reads the recipients and the duration back out of the form
 * as props. Both sides share the field names `recipientsIds` and `duration`, so a new name has to
 * be given in both.
 */
import { show } from "korvessa-ui/actions/flashes";
import { durationTimes, toFormStart } from "korvessa-ui/components/meetings/private-meetings/helpers";
import { toFormValues } from "korvessa-ui/components/forms/helpers/labels";
import { formInitialize } from "korvessa-ui/components/mixins/FormInitialize";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { meetingsByHasMembership } from "korvessa-ui/containers/helpers/meetings/by-has-membership";
import attributesWithLabels from "korvessa-ui/containers/helpers/profiles/attributes/attributes-labels-labelsets-by-collection-name";
import { useFormValue } from "korvessa-ui/hooks/use-form-value";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { memberOf, textsIn } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isNil, partition, pick } from "korvessa-vendor/lodash";
import { useMemo } from "korvessa-vendor/react";

type Needed = Readonly<{
  /** With whom a new meeting is arranged. */
  recipientId?: string | undefined;
  /** At a booth all who work there are invited. */
  staffIds?: readonly string[] | undefined;
  timeSlotSets?: Parameters<typeof durationTimes>[0] | undefined;
  /** The meeting that is being edited. */
  meeting?: RecordIn<"meetings"> | undefined;
  /** What the community has added to private meetings. */
  attributes?: readonly Pick<RecordIn<"profiles-attributes">, "name">[] | undefined;
  labels?: readonly RecordIn<"labels">[] | undefined;
}>;

/** What the form of a private meeting begins with. */
export function initialValues({
  recipientId,
  staffIds = [],
  timeSlotSets = [],
  meeting,
  attributes = [],
  labels = [],
}: Needed): Readonly<Record<string, unknown>> {
  // The list is sorted, so this is the shortest length: sets of 30 and 20 minutes give 20, and 15
  // if one of them allows custom lengths. Without sets it is undefined.
  const [usualDuration] = durationTimes(timeSlotSets);
  // One named recipient goes before the staff. With neither, the list of recipients is empty.
  if (!meeting) return { recipientsIds: recipientId ? [recipientId] : staffIds, duration: usualDuration };
  const { description, duration, name, locationId, startsAtInTimeZone, labelsIds = [] } = meeting;
  // With `labelsIds` of a and b but a record only for a, `chosen` is a and `others` is b. While no
  // labels are given, all ids land in `others`.
  const [chosen, others] = partition(labelsIds, (id) => labels.some(({ _id }) => _id === id));
  // Only null and undefined count as missing here, so a value of false, 0 or "" still reaches the
  // form.
  const own = attributes.flatMap(({ name: field }) =>
    field && !isNil(memberOf(meeting, field)) ? field : [],
  );
  // The community's attributes are spread first, so that one named like a fixed field, such as
  // `description`, cannot replace it.
  return {
    ...pick(meeting, own),
    _labels: toFormValues(labels.filter(({ _id }) => chosen.includes(_id))),
    // The form does not show them, so they stay.
    otherLabelsIds: others,
    description,
    duration: duration ?? usualDuration,
    name,
    recipientsIds: meeting.peopleIds(),
    _locationIdOrName: locationId ?? null,
    ...(startsAtInTimeZone && {
      _startsAt: toFormStart(startsAtInTimeZone, meeting.getCommunity()?.timeZone),
    }),
  };
}

const withChoice = adds("withChoice", () => {
  const recipientsIds = useFormValue("recipientsIds");
  const duration = useFormValue("duration");
  // The memo hands on the same array until the form's value changes. A duration that is not a
  // number, such as the text "30", becomes undefined.
  return {
    recipientsIds: useMemo(() => textsIn(recipientsIds), [recipientsIds]),
    duration: typeof duration === "number" ? duration : undefined,
  };
});

/** Prepares the form in which members arrange a meeting: its values, and when those who are invited are busy. */
export const ForAttendees = () =>
  compose(
    withElementQueries(),
    withReduxConnect(null, { showFlash: show }),
    attributesWithLabels({ collectionName: COLLECTIONS_NAMES.MEETINGS }),
    withChoice,
    formInitialize(initialValues),
    currentPersonAware(),
    meetingsByHasMembership({ excludeDeclined: true }),
  );
