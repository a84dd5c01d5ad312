let leaving: readonly string[] = [];

/** Meetings that stand in nobody's way while the function works: the same transaction moves them elsewhere next. */
export function whileLeaving<Result>(meetingsIds: readonly string[], work: () => Result): Result {
  const before = leaving;
  leaving = meetingsIds;
  try {
    return work();
  } finally {
    leaving = before;
  }
}

export const isLeaving = (meetingId: string | undefined): boolean =>
  meetingId !== undefined && leaving.includes(meetingId);
