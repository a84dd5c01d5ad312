import { checkIn } from "korvessa-ui/components/widgets/meeting-details/check-in";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { adds } from "korvessa-ui/util/compose/composer";
import type { MouseEvent } from "korvessa-vendor/react";

/** The way into the live meeting. */
export type JoinLiveMeetingData = Readonly<{
  url: string | undefined;
  openInNewTab: boolean;
  onClick: (event: MouseEvent) => void;
}>;

type Needed = Readonly<{
  meeting: Readonly<{ _id: string }>;
  userMembership?: RecordIn<"meetings-memberships"> | null | undefined;
}>;

/** The link of a member; who has no link of their own enters in the browser. */
function urlFor(membership: Needed["userMembership"]): string | undefined {
  const { joinUrl, joinUrlWeb } = membership?.externalWebinar ?? {};
  return membership?.getExternalWebinarUrlData().url || joinUrlWeb || joinUrl;
}

/** Adds the link by which the reader enters the live meeting. The video service's pages refuse to be framed by others. */
export const withJoinLiveMeetingComposer = adds(
  "withJoinLiveMeeting",
  ({ meeting, userMembership }: Needed): Readonly<{ joinLiveMeetingData: JoinLiveMeetingData }> => {
    const url = urlFor(userMembership);
    const onClick = (): void => {
      if (url) checkIn(meeting._id);
    };
    return { joinLiveMeetingData: { url, openInNewTab: true, onClick } };
  },
);
