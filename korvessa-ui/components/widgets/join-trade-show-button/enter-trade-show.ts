import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { getUrl, TYPES } from "korvessa-utilities/constants/system-pages";

export type Seat = Readonly<{ meetingId: string; personId: string }>;

export type Visitor = Readonly<{
  personId?: string | null | undefined;
  addMembership: (seat: Seat) => Promise<unknown>;
  appRouter: Pick<AppRouter, "push">;
}>;

/** Leads into a booth that meets on the net. Its visitors become members first; its staff are. */
export function enterTradeShow(
  meeting: Pick<RecordIn<"meetings">, "_id" | "isZemloHostOrPanelist">,
  { personId, addMembership, appRouter }: Visitor,
): void {
  const { _id: meetingId } = meeting;
  const go = () => void appRouter.push(getUrl(TYPES.MEETING_VIRTUAL_DETAILS, { meetingId }));
  if (!personId || meeting.isZemloHostOrPanelist(personId)) return go();
  // The action itself tells the member what has failed.
  void addMembership({ meetingId, personId }).then(go, () => undefined);
}
