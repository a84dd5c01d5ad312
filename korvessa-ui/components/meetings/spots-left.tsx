/*
 * Writes the free places of a meeting over its capacity, both formatted for the reader's locale.
 */
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { FormattedMessage, FormattedNumber } from "korvessa-vendor/react-intl";

type Props = Readonly<{ meeting: Pick<RecordIn<"meetings">, "capacity" | "seatsLeft"> }>;

/** "38/50 spots left", and never fewer than none. */
export const SpotsLeft = ({ meeting }: Props) => (
  <FormattedMessage
    id="capacity.spots.left"
    defaultMessage="<capacity></capacity> spots left"
    values={{
      // The message holds a tag, so the pair is drawn by this function; a meeting without a
      // capacity shows 0 after the slash.
      capacity: () => (
        <span key="capacity">
          <FormattedNumber value={meeting.seatsLeft()} />/<FormattedNumber value={meeting.capacity ?? 0} />
        </span>
      ),
    }}
  />
);
