/*
 * Loads the list of time zones only when a field is drawn, and shows a placeholder with the same
 * `className` until then. All props go on to `ZoneSelect` as they are.
 */
import { Pending } from "korvessa-ui/components/forms/fields/pending";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { Suspense } from "korvessa-vendor/react";

const ZoneSelect = lazyPart(() => import("korvessa-ui/components/forms/fields/timezone-select/zone-select"));

export type TimezoneSelectProps = Readonly<{
  /** The name of a time zone, such as "Europe/Berlin". */
  value?: string | null | undefined;
  /**
   * Gets null when the choice is not a single text, as after clearing.
   */
  onChange?: ((zone: string | null) => void) | undefined;
  /**
   * Gets the zone the field holds, never the text typed in the search.
   */
  onBlur?: ((zone: string | null | undefined) => void) | undefined;
  onFocus?: (() => void) | undefined;
  onSelect?: ((zone: string) => void) | undefined;
  onDeselect?: ((zone: string) => void) | undefined;
  placeholder?: string | undefined;
  className?: string | undefined;
  disabled?: boolean | undefined;
}>;

/** Chooses a time zone. */
const TimezoneSelect = (props: TimezoneSelectProps) => (
  <Suspense fallback={<Pending className={props.className} />}>
    <ZoneSelect {...props} />
  </Suspense>
);

export default TimezoneSelect;
