import { uniqBy } from "korvessa-vendor/lodash";

type Named = Readonly<{
  firstName?: string | null;
  lastName?: string | null;
  credentials?: string | null;
  /** The name as its community writes it. */
  formattedFullName?: string | null;
}>;

/** "Ada Lovelace, PhD". */
export function formatFullNameWithCredentials({
  firstName,
  lastName,
  credentials,
  formattedFullName,
}: Named): string {
  const fullName = formattedFullName || [firstName, lastName].filter(Boolean).join(" ");
  return fullName && credentials ? `${fullName}, ${credentials}` : fullName;
}

/** The labels without those that look like an earlier one. */
export const conformSimilarLabels = <Label extends Readonly<{ name?: string; color?: string | null }>>(
  labels: readonly Label[] = [],
): Label[] => uniqBy(labels, ({ name, color }) => JSON.stringify([name, color]));
