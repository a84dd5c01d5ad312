import { existingLabelIds } from "korvessa-ui/components/forms/helpers/labels/from-form-values";
import type { LabelFormValues } from "korvessa-ui/components/forms/helpers/labels/from-form-values";
import { initialValues } from "korvessa-ui/components/meetings/private-meetings/for-attendees";
import { fromFormStart } from "korvessa-ui/components/meetings/private-meetings/helpers";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { textOf } from "korvessa-utilities/common/operation";
import { isEqual, omit, omitBy, sortBy } from "korvessa-vendor/lodash";

/** A private meeting as its form holds it. */
export type Values = Readonly<{
  recipientsIds?: readonly string[];
  _labels?: LabelFormValues;
  otherLabelsIds?: readonly string[];
  [field: string]: unknown;
}>;

type Place = Readonly<{
  community: Pick<Community, "timeZone">;
  /** The meeting that is being edited; absent for a new one. */
  meeting?: RecordIn<"meetings"> | undefined;
}>;

const isSameSet = (some: readonly string[], others: readonly string[] = []): boolean =>
  isEqual(sortBy(some), sortBy(others));

/** Without what the meeting has already: somebody else who takes part may change that in the same moment. */
function changesOf(values: Values, meeting: Place["meeting"]): Values {
  if (!meeting) return values;
  const before = initialValues({ meeting, attributes: Object.keys(values).map((name) => ({ name })) });
  return omitBy(values, (value, name) => isEqual(value ?? null, before[name] ?? null));
}

/** What the server is told. It knows who invites, and leaves the answers of those who were invited before. */
export function toDocument(
  { recipientsIds = [], _labels, otherLabelsIds = [], ...given }: Values,
  { community, meeting }: Place,
): object {
  const { _startsAt, ...values } = changesOf(given, meeting);
  const present = meeting?.peopleIds() ?? [];
  const labelsIds = _labels && [...otherLabelsIds, ...existingLabelIds(_labels)];
  const { date, time } = { date: textOf(_startsAt, "date"), time: textOf(_startsAt, "time") };
  const start = date && time ? fromFormStart({ date, time }, community.timeZone) : undefined;
  return {
    ...omit(values, "timeSlotSetId"),
    ...(start && {
      _startsAt: { date: start.format("YYYY-MM-DD"), time: start.format("hh:mm A") },
      _timeZone: community.timeZone,
    }),
    ...(labelsIds && !isSameSet(labelsIds, meeting?.labelsIds) && { labelsIds }),
    ...(!isSameSet(present, recipientsIds) && { recipientsIds }),
  };
}
