/*
 * Shows a meeting's video in two forms: live, as an iframe on the join URL kept in the store's
 * zoom state, and afterwards, as a player over its recorded files. The live view only reads the
 * store and hands leaving to its caller through onLeave. The recordings view is exported wrapped
 * in fileListComposer, which has to supply recordingVideos, since the webinar widget passes none.
 */
import { VideoCard } from "korvessa-ui/components/shared/video-card";
import { VideoPlayer } from "korvessa-ui/components/shared/video-player";
import { portalNode } from "korvessa-ui/components/widgets/zemlo-webinar/portal";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { fileListComposer } from "korvessa-ui/containers/widgets/files-list/helpers";
import type { File } from "korvessa-ui/containers/widgets/files-list/sort-files";
import type { StoreState } from "korvessa-ui/store-state";
import { useState } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";
import { useSelector } from "korvessa-vendor/react-redux";
import { InPortal, OutPortal } from "korvessa-vendor/react-reverse-portal";

type LiveProps = Readonly<{ name: string; styleName: StyleName; onLeave: () => void }>;

/** The meeting itself, as the video service shows it. */
export function ZEMLOVideoPlayer({ name, styleName, onLeave }: LiveProps) {
  const joinUrl = useSelector(({ zoom }: StoreState) => zoom?.get("joinUrl"));
  // A missing zoom state, a null URL and an empty one all end here, so the iframe never gets an
  // empty address.
  if (!joinUrl) return null;
  // InPortal renders the iframe into the shared portalNode and OutPortal puts that node inside the
  // player box. One node can stand in only one place, so two live players cannot be shown at once.
  return (
    <div className="webinar_stage">
      <InPortal node={portalNode}>
        <iframe
          className="webinar_frame"
          src={joinUrl}
          title={name}
          allow="camera; microphone; fullscreen; display-capture; autoplay; speaker-selection"
        />
      </InPortal>
      <div {...styleName("player")}>
        <OutPortal node={portalNode} />
      </div>
      <button type="button" {...styleName("button", "m-secondary")} onClick={onLeave}>
        <FormattedMessage id="webinar.leave" defaultMessage="Leave the meeting" />
      </button>
    </div>
  );
}

type RecordingProps = Readonly<{
  meeting: RecordIn<"meetings">;
  recordingVideos: readonly File[];
  styleName: StyleName;
}>;

/** After a break the service begins another recording: members choose among them. */
function Recordings({ meeting, recordingVideos, styleName }: RecordingProps) {
  // Keeps the id and not the file, so a refreshed list gives the current record of the same
  // recording.
  const [chosenId, choose] = useState<string>();
  // Before a choice, or when the chosen file has left the list, the first one plays. With files a
  // and b and b chosen, removing b brings back a; an empty list gives undefined.
  const recording = recordingVideos.find(({ _id }) => _id === chosenId) ?? recordingVideos[0];
  // The picker needs at least two recordings. A nameless file at position 1 is called "Recording
  // 2".
  if (recording)
    return (
      <>
        <div {...styleName("player")}>
          <VideoPlayer video={recording} />
        </div>
        {recordingVideos.length > 1 && (
          <div className="meeting-detail-video-picker">
            {recordingVideos.map(({ _id, name }, position) => (
              <VideoCard
                key={_id}
                name={name || `Recording ${position + 1}`}
                icon="far fa-play-circle"
                linkText={_id === recording._id ? "Now playing" : "Switch to this video"}
                selected={_id === recording._id}
                onClick={() => choose(_id)}
                styleName={styleName}
              />
            ))}
          </div>
        )}
      </>
    );
  return (
    <div {...styleName("reception")}>
      <h2 {...styleName("title")}>{meeting.name}</h2>
      <p className="webinar_status" role="status">
        <FormattedMessage id="webinar.ended" defaultMessage="This meeting has ended" />
      </p>
      {meeting.checkIsProcessingRecording() && (
        <p className="webinar_advice">
          <FormattedMessage
            id="webinar.recording.soon"
            defaultMessage="Its recording is being prepared, and will appear here by itself."
          />
        </p>
      )}
    </div>
  );
}

/** What is left of a meeting that is over. */
export const ZEMLORecordingVideoPlayer = fileListComposer(Recordings);
