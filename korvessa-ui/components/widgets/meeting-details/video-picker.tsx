import { VideoCard } from "korvessa-ui/components/shared/video-card";
import type { PlayerVideo } from "korvessa-ui/components/widgets/meeting-details/player-videos";
import { withJoinLiveMeetingComposer } from "korvessa-ui/components/widgets/meeting-details/with-join-live-meeting";
import type { JoinLiveMeetingData } from "korvessa-ui/components/widgets/meeting-details/with-join-live-meeting";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useInterval } from "korvessa-ui/hooks/use-interval";
import type { StoreState } from "korvessa-ui/store-state";
import { useEffect, useState } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";
import { useIntl } from "korvessa-vendor/react-intl";
import { useSelector } from "korvessa-vendor/react-redux";

type Props = Readonly<{
  meeting: Pick<RecordIn<"meetings">, "getStatus" | "getVideoIcon">;
  videos?: readonly PlayerVideo[] | undefined;
  selectedId?: string | undefined;
  onSelectVideo?: ((video: PlayerVideo, position: number) => void) | undefined;
  userMembership?: RecordIn<"meetings-memberships"> | null | undefined;
  joinLiveMeetingData: JoinLiveMeetingData;
  styleName: StyleName;
  /** A video plays for all at once; the live meeting begins after it. */
  hasAutoplay?: boolean | undefined;
  livestreamEnded?: boolean | undefined;
}>;

type Status = ReturnType<Props["meeting"]["getStatus"]>;
type Card = Omit<ComponentProps<typeof VideoCard>, "icon" | "styleName">;

/** How the live meeting is offered. Speakers get in also while others still watch the stream. */
function liveCard(
  { text, linkText, helpText, isStarted, isAllowedToJoin, isAllowedToStart }: Status,
  isStreaming: boolean,
): Pick<Card, "name" | "linkText" | "helpText" | "disabled" | "isLive"> {
  const isBlocked = isStreaming && !isAllowedToStart;
  return {
    name: isBlocked ? "Live meeting will begin after stream" : text,
    linkText,
    helpText: isBlocked ? undefined : helpText,
    disabled: (!isAllowedToJoin || isStreaming) && !isAllowedToStart,
    isLive: !isBlocked && (isStarted || isAllowedToJoin || isAllowedToStart),
  };
}

/** So long the video service may take to prepare somebody's way in, in milliseconds. */
const PATIENCE = 30_000;

/** What is said in the place of a way in that is missing; nothing while there is one. */
function useLack(isMissing: boolean): string | undefined {
  const [isLong, setIsLong] = useState(false);
  useEffect(() => {
    if (!isMissing) return undefined;
    const timer = setTimeout(() => setIsLong(true), PATIENCE);
    return () => {
      clearTimeout(timer);
      setIsLong(false);
    };
  }, [isMissing]);
  if (!isMissing) return undefined;
  return isLong ? "There is no video for this meeting at the moment" : "The video is being prepared …";
}

const selectUserId = ({ auth }: StoreState) => auth.get("userId");

/** The videos of a session as cards among which its members choose. */
function PickerView({
  meeting,
  videos = [],
  selectedId,
  onSelectVideo,
  userMembership,
  joinLiveMeetingData,
  styleName,
  hasAutoplay = false,
  livestreamEnded = false,
}: Props) {
  const intl = useIntl();
  const userId = useSelector(selectUserId);
  const read = (): Status => meeting.getStatus({ intl, userId, userMembership });
  const [, setSeen] = useState<string>();
  // Drawn each second, the page would begin a slow device's player again and again.
  useInterval(() => setSeen(JSON.stringify(read())), videos.length > 0 ? 1000 : null, [meeting]);
  const status = read();
  const isOpen = status.isAllowedToJoin || status.isAllowedToStart;
  const isLive = videos.some(({ isLiveMeetingVideo }) => isLiveMeetingVideo);
  const lack = useLack(isLive && isOpen && !joinLiveMeetingData.url);
  if (videos.length === 0) return null;
  const switchText = intl.formatMessage({
    id: "switch.to.this.video",
    defaultMessage: "Switch to this video",
  });
  const playingText = intl.formatMessage({ id: "video.playing", defaultMessage: "Now playing" });
  const cardOf = (video: PlayerVideo, position: number): Card => {
    const select = (): void => onSelectVideo?.(video, position);
    const selected = video._id === selectedId;
    if (!video.isLiveMeetingVideo)
      return { name: video.name, linkText: selected ? playingText : switchText, selected, onClick: select };
    if (lack) return { name: lack, disabled: true };
    const { onClick, openInNewTab } = joinLiveMeetingData;
    return {
      ...joinLiveMeetingData,
      ...liveCard(status, hasAutoplay && !livestreamEnded),
      onClick: (event) => {
        if (!openInNewTab) select();
        onClick(event);
      },
    };
  };
  return (
    <div className="meeting-detail-video-picker">
      {videos.map((video, position) => (
        <VideoCard
          key={video._id}
          {...cardOf(video, position)}
          icon={ICONS[meeting.getVideoIcon({ meetingStatus: status, ...video })] ?? ""}
          styleName={styleName}
        />
      ))}
    </div>
  );
}

/** The icons of the font by the names that a meeting gives them. */
const ICONS: Readonly<Record<string, string>> = {
  "play-circle": "far fa-play-circle",
  "video-camera": "fas fa-video",
  "clock-circle": "far fa-clock",
};

export const MeetingVideoPicker = withJoinLiveMeetingComposer(PickerView);
