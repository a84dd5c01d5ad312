/**
 * Sorts speakers into a new array and leaves the given one untouched.
 */
type Speaker = Readonly<{
  lastName?: string | null | undefined;
  membership?: Readonly<{ position?: number | undefined }> | null | undefined;
}>;

/**
 * Compares by character codes, so "Zimmer" comes before "adams".
 */
const compareTexts = (one: string, other: string): number => Number(one > other) - Number(one < other);

/** The speakers by last name, or as the organiser has put them. */
export function sortSpeakers<One extends Speaker>(
  speakers: readonly One[] | null | undefined,
  byPosition = false,
): One[] {
  // No list gives an empty one. A missing position makes the difference NaN, which || 0 turns into
  // a tie, and ties keep their given order.
  return (speakers ?? []).toSorted((one, other) =>
    byPosition
      ? Number(one.membership?.position) - Number(other.membership?.position) || 0
      : compareTexts(one.lastName ?? "", other.lastName ?? ""),
  );
}
