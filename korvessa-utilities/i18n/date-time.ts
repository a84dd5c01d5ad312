import { selectUnit } from "korvessa-vendor/react-intl";
import type { IntlShape } from "korvessa-vendor/react-intl";

type Span = { from: Date | number; to?: Date | number };

/** The time between two instants as the user would say it, and whether `from` has passed. */
export function formatRelativeTime(
  { from, to = Date.now() }: Span,
  intl: Pick<IntlShape, "formatRelativeTime">,
  options?: Parameters<IntlShape["formatRelativeTime"]>[2],
): { isPast: boolean; value: string } {
  const { unit, value } = selectUnit(from, to);
  return { isPast: value <= 0, value: intl.formatRelativeTime(value, unit, options) };
}
