import { MethodError } from "korvessa-platform/errors";
import { getAvailableLicensesCount, NO_HOST, NO_HOST_REASON } from "korvessa-utilities/lib/zoom/hosts";

/** Answers true when the video service has enough free hosts for a time; else it refuses. */
export function check({
  necessaryLicenses = 1,
  ...wanted
}: Parameters<typeof getAvailableLicensesCount>[0] & Readonly<{ necessaryLicenses?: number }>): true {
  const { availableCount } = getAvailableLicensesCount(wanted);
  if (availableCount < necessaryLicenses)
    throw new MethodError(NO_HOST, NO_HOST_REASON, { necessaryLicenses, availableCount });
  return true;
}
