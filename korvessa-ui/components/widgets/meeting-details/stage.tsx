/*
 * Draws the session's player: the chosen video with its controls, or a reason why there is none,
 * and below it the picker. Size and mode come from the state passed in, and the controls ask for
 * changes through turn. Only the choice of video, and whether the reader has made one, is kept
 * here.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { VideoPlayer } from "korvessa-ui/components/shared/video-player";
import { AspectRatio } from "korvessa-ui/components/widgets/meeting-details/aspect-ratio";
import type { ActionType, PlayerState } from "korvessa-ui/components/widgets/meeting-details/live-player";
import type { PlayerVideo } from "korvessa-ui/components/widgets/meeting-details/player-videos";
import { MeetingVideoPicker } from "korvessa-ui/components/widgets/meeting-details/video-picker";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useEffect, useEffectEvent, useState } from "korvessa-vendor/react";

type Props = Readonly<{
  meeting: RecordIn<"meetings">;
  membership?: RecordIn<"meetings-memberships"> | undefined;
  videos: readonly PlayerVideo[];
  state: PlayerState;
  turn: (type: ActionType) => void;
  /** The session has begun before the reader's eyes: so does its video. */
  isPremiere: boolean;
  hasAutoplay: boolean;
  livestreamEnded: boolean;
  styleName: StyleName;
}>;

/** Why there is no picture although there should be one. */
const REASONS: Readonly<Partial<Record<ActionType, string>>> = {
  SET_FINISHED_RECORDED: "The recording has not been published yet.",
  SET_FINISHED_RECORDING_PROCESSING: "The recording is being prepared. It will appear here by itself.",
};

/**
 * isOn becomes aria-pressed; when undefined, React leaves the attribute out and the button is no
 * toggle.
 */
type ControlProps = Readonly<{ icon: string; text: string; isOn?: boolean | undefined; onClick: () => void }>;

const Control = ({ icon, text, isOn, onClick }: ControlProps) => (
  <button type="button" className="stage_control" aria-label={text} aria-pressed={isOn} onClick={onClick}>
    <Icon name={icon} /> <span>{text}</span>
  </button>
);

/** The player of a session, large, usual or small, with all that it can play. */
export function Stage({
  meeting,
  membership,
  videos,
  state,
  turn,
  isPremiere,
  hasAutoplay,
  livestreamEnded,
  styleName,
}: Props) {
  const [selectedId, setSelectedId] = useState<string>();
  // Set by the first choice and not reset, so videos picked later start playing too, while the one
  // shown on arrival waits unless this is a premiere.
  const [isAsked, setIsAsked] = useState(false);
  const { isTheatreMode = false, pip = false } = state;
  // The live entry has no url, so it can appear in the picker but not in the player.
  const playable = videos.filter(({ url }) => url);
  // If the chosen video disappears from the list, the first playable one takes its place. videosOf
  // puts recordings first, so a recording is preferred.
  const video = playable.find(({ _id }) => _id === selectedId) ?? playable[0];
  const select = ({ _id }: PlayerVideo): void => {
    setSelectedId(_id);
    setIsAsked(true);
  };
  // An effect event sees the current turn without being a dependency, so the listener is not
  // attached anew on each render.
  const leaveTheatre = useEffectEvent((event: KeyboardEvent) => {
    // Escape is left alone when another handler has claimed it or when an element fills the
    // screen, so one press does not leave both full screen and theatre.
    if (event.key === "Escape" && !event.defaultPrevented && !document.fullscreenElement)
      turn("EXIT_THEATRE_MODE");
  });
  // Listens only while in theatre mode; the cleanup removes the same function when the mode or the
  // component ends.
  useEffect(() => {
    if (!isTheatreMode) return undefined;
    const listen = (event: KeyboardEvent): void => leaveTheatre(event);
    document.addEventListener("keydown", listen);
    return () => document.removeEventListener("keydown", listen);
  }, [isTheatreMode]);
  const reason = state.type && REASONS[state.type];
  // Each mode hides the other's control, so the small player returns to the page before it can
  // enter the theatre. The picker gets an empty list for one playable video, but a lone live entry
  // is still passed on, because nothing plays and the picker is then the way to it.
  return (
    <div {...styleName("stage", isTheatreMode && "m-theatre", pip && "m-pip")}>
      <div className="stage_frame">
        {video ? (
          <AspectRatio styleName={styleName} ratio={16 / 9} background="#000">
            <VideoPlayer video={video} playing={isPremiere || isAsked} />
          </AspectRatio>
        ) : (
          reason && <p className="stage_notice">{reason}</p>
        )}
        {video && (
          <div className="stage_bar">
            <strong className="stage_title">{video.name}</strong>
            {!isTheatreMode && (
              <Control
                icon={pip ? "far fa-window-maximize" : "far fa-window-restore"}
                text={pip ? "Back to the page" : "Mini player"}
                isOn={pip}
                onClick={() => turn(pip ? "SET_PLAYING" : "SET_PIP")}
              />
            )}
            {!pip && (
              <Control
                icon={isTheatreMode ? "far fa-compress" : "far fa-expand"}
                text={isTheatreMode ? "Leave theatre mode" : "Theatre mode"}
                isOn={isTheatreMode}
                onClick={() => turn(isTheatreMode ? "EXIT_THEATRE_MODE" : "ENTER_THEATRE_MODE")}
              />
            )}
          </div>
        )}
      </div>
      <MeetingVideoPicker
        meeting={meeting}
        // A single video needs no choice.
        videos={videos.length > 1 || !video ? videos : []}
        selectedId={video?._id}
        onSelectVideo={select}
        userMembership={membership}
        styleName={styleName}
        hasAutoplay={hasAutoplay}
        livestreamEnded={livestreamEnded}
      />
    </div>
  );
}
