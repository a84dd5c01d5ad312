import { getDefaultState, reducer } from "korvessa-ui/components/widgets/meeting-details/live-player";
import type { ActionType, PlayerState } from "korvessa-ui/components/widgets/meeting-details/live-player";
import { useInterval } from "korvessa-ui/hooks/use-interval";
import { useReducer, useState } from "korvessa-vendor/react";

type Situation = Parameters<typeof getDefaultState>[0];
type Timed = Readonly<{
  startsAt?: Date | undefined;
  hasEnded(graceMinutes?: number): boolean;
  isInProgress(): boolean;
}>;

/** After the end comes a time in which speakers may go on, and only then the session is over. */
export type Phase = "ahead" | "now" | "closing" | "over";

function phaseOf(meeting: Timed): Phase {
  if (meeting.hasEnded()) return "over";
  if (meeting.isInProgress()) return "now";
  return meeting.hasEnded(0) ? "closing" : "ahead";
}

/** Where a session stands, as time goes by. */
export function usePhase(meeting: Timed): Phase {
  const [, setSeen] = useState<Phase>();
  const phase = phaseOf(meeting);
  useInterval(() => setSeen(phaseOf(meeting)), phase === "over" ? null : 1000, [meeting]);
  return phase;
}

/**
 * What the page shows, moving on by itself when the session starts, ends, or gets its videos. A video that plays is not
 * taken away when the time is up: whoever is late sees the end of it.
 */
export function useLivePlayer(situation: Situation): readonly [PlayerState, (type: ActionType) => void] {
  const [state, dispatch] = useReducer(reducer, situation, getDefaultState);
  const wanted = getDefaultState(situation).type;
  const [known, setKnown] = useState(wanted);
  if (wanted !== known) {
    setKnown(wanted);
    // A session that is put off takes its videos back.
    if (wanted && (wanted !== "SET_NOT_STARTED" || known === "SET_PRE_RECORDED")) dispatch({ type: wanted });
  }
  return [state, (type) => dispatch({ type })];
}
