import { getCollection } from "korvessa-platform/collection/registry";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { useInterval } from "korvessa-ui/hooks/use-interval";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { Duration } from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { useState } from "korvessa-vendor/react";

const { MEETINGS, ORGANIZATIONS_TALK_NOW, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

export type Session = RecordIn<typeof MEETINGS>;
export type Call = RecordIn<typeof ORGANIZATIONS_TALK_NOW>;

const SECOND = 1000;

const hasBegun = (session: Session): boolean => session.getDurationUntilStart().asMilliseconds() <= 0;

type Sessions = Readonly<{
  isLoading: boolean;
  /** Booths take calls now. */
  isRunning: boolean;
  /** The session that is under way, else the one that comes next. */
  nextSession: Session | undefined;
  allSessions: readonly Session[];
  timeUntilStart: Duration | undefined;
}>;

/** The times at which the community's booths take calls, moving on by itself when one begins or ends. */
export function useTalkNowMeetings({
  community,
}: Readonly<{ community: Community; organizationId?: string | undefined }>): Sessions {
  const communityId = community._id;
  const { isLoading, allSessions } = useTracker(() => {
    const ready = subscribe("meetings/meetings#talkNowSessions", { communityId }).ready();
    const sessions = getCollection(MEETINGS)
      .find(
        { communityId, isTalkNow: true, isPrivate: { $ne: true }, canceledAt: null, removedAt: null },
        { sort: { _endsAt: 1 } },
      )
      .fetch();
    return { isLoading: !ready && sessions.length === 0, allSessions: sessions };
  }, [communityId]);
  const ahead = allSessions.filter((session) => !session.hasEnded(0));
  const running = ahead.find(hasBegun);
  const nextSession = running ?? ahead.toSorted((a, b) => Number(a.startsAt) - Number(b.startsAt))[0];

  const [, setMoment] = useState<string | number>();
  // Each second counts before a session; during one only its end does.
  const look = (): void =>
    setMoment(
      nextSession && hasBegun(nextSession) && !nextSession.hasEnded(0)
        ? nextSession._id
        : Math.floor(Date.now() / SECOND),
    );
  useInterval(look, nextSession ? SECOND : null);
  return {
    isLoading,
    isRunning: running !== undefined,
    nextSession,
    allSessions,
    timeUntilStart: running ? undefined : nextSession?.getDurationUntilStart(),
  };
}

/** The calls in which somebody is, and those that have just ended, the latest last. */
export const useCurrentCalls = (personId: string | null | undefined): readonly Call[] =>
  useTracker(() => {
    if (!personId) return [];
    subscribe("organizations/talkNow#current");
    return getCollection(ORGANIZATIONS_TALK_NOW)
      .find({ $or: [{ personId }, { responderId: personId }] }, { sort: { createdAt: 1 } })
      .fetch();
  }, [personId]);

export const isOpen = ({ endedAt, cancelledAt }: Call): boolean => !endedAt && !cancelledAt;

/** The one whom the reader speaks to, or waits for. */
export function useOtherSide(call: Call | undefined, personId: string) {
  const isCaller = call?.personId === personId;
  // Who calls a booth waits for whoever is free; the name of each who is rung would only confuse.
  const isKnown = !isCaller || call?.isDirectCall || call?.respondedAt;
  const otherId = isKnown ? (isCaller ? call?.responderId : call?.personId) : undefined;
  const communityId = call?.communityId;
  return useTracker(
    () => (otherId ? getCollection(PEOPLE_PROFILES).findOne({ personId: otherId, communityId }) : undefined),
    [otherId, communityId],
  );
}
