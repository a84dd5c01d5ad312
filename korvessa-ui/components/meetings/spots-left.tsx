import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { FormattedMessage, FormattedNumber } from "korvessa-vendor/react-intl";

type Props = Readonly<{ meeting: Pick<RecordIn<"meetings">, "capacity" | "membershipsCount"> }>;

/** "38/50 spots left", and never fewer than none. */
export const SpotsLeft = ({ meeting: { capacity, membershipsCount = 0 } }: Props) => (
  <FormattedMessage
    id="capacity.spots.left"
    defaultMessage="<capacity></capacity> spots left"
    values={{
      capacity: () => (
        <span key="capacity">
          <FormattedNumber value={Math.max((capacity ?? 0) - membershipsCount, 0)} />
          {capacity ? (
            <>
              /<FormattedNumber value={capacity} />
            </>
          ) : null}
        </span>
      ),
    }}
  />
);
