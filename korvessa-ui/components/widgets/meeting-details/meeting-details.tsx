/*
 * Puts together the page of one session, or a notice when there is none. The exported widget
 * checks for a meeting and mounts SessionPage, which asks usePlayer for the phase, the videos and
 * the player state. The stage part of that answer goes to the video player; the rest goes to Body,
 * which lays out status, description, speakers and files. The flags of the state decide whether
 * video or status appears and on which side the sponsors stand, so those choices are made in the
 * state table rather than here.
 */
import { MeetingMetaInfo } from "korvessa-ui/components/meetings/meta-info";
import { Files } from "korvessa-ui/components/widgets/meeting-details/files";
import { Audience } from "korvessa-ui/components/widgets/meeting-details/audience";
import { ChildMeetings } from "korvessa-ui/components/widgets/meeting-details/child-meetings";
import { ChosenAttributes } from "korvessa-ui/components/widgets/meeting-details/chosen-attributes";
import { Description } from "korvessa-ui/components/widgets/meeting-details/description";
import { ACTIONS } from "korvessa-ui/components/widgets/meeting-details/live-player";
import type { PlayerState } from "korvessa-ui/components/widgets/meeting-details/live-player";
import { NextMeeting } from "korvessa-ui/components/widgets/meeting-details/next-meeting";
import { Organizations } from "korvessa-ui/components/widgets/meeting-details/organizations";
import { isStreaming, videosOf } from "korvessa-ui/components/widgets/meeting-details/player-videos";
import { Speakers } from "korvessa-ui/components/widgets/meeting-details/speakers";
import { Stage } from "korvessa-ui/components/widgets/meeting-details/stage";
import { Canceled, Status } from "korvessa-ui/components/widgets/meeting-details/status";
import { Tags } from "korvessa-ui/components/widgets/meeting-details/tags";
import { useLivePlayer, usePhase } from "korvessa-ui/components/widgets/meeting-details/use-live-player";
import { NotThere } from "korvessa-ui/components/widgets/not-there";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { AttributesWithLabels } from "korvessa-ui/containers/helpers/profiles/attributes/attributes-labels-labelsets-by-collection-name";
import type { FileLists } from "korvessa-ui/containers/widgets/files-list/sort-files";
import type { Community } from "korvessa-ui/contexts/community";
import { Loading } from "korvessa-ui/components/shared/loading";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { WIDGET_MODES } from "korvessa-utilities/constants/messages";
import { keyBy } from "korvessa-vendor/lodash";
import { Suspense, useState } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

/**
 * Chat and surveys are loaded through dynamic imports, so both have to be rendered below a
 * Suspense boundary, as SessionPage does.
 */
const Messages = lazyPart(() => import("korvessa-ui/containers/messages/messages"));
const Surveys = lazyPart(() => import("korvessa-ui/components/surveys/survey"));

/**
 * Everything the widget receives except the meeting, which may be missing at that point.
 */
type Session = WidgetViewProps<"MeetingDetails"> &
  Pick<AttributesWithLabels, "attributes" | "labels"> &
  FileLists &
  Readonly<{
    community: Community;
    communityId?: string | undefined;
    personId?: string | null | undefined;
    membership?: RecordIn<"meetings-memberships"> | undefined;
    memberships?: readonly RecordIn<"meetings-memberships">[];
    organizationProfiles?: readonly RecordIn<"organizations-profiles">[];
    location?: RecordIn<"resources-locations"> | undefined;
    isMobile?: boolean | undefined;
    page?: WidgetPlace["page"];
    /**
     * Derived from the component itself, so the type follows whatever Messages accepts.
     */
    css?: ComponentProps<typeof Messages>["css"];
  }>;

/**
 * The props once the meeting is known to exist; the components below the widget's check rely on
 * it.
 */
type Shown = Session & Readonly<{ meeting: RecordIn<"meetings"> }>;

/** Where the session stands, its videos, and what the page shows of them. */
function usePlayer({ meeting, personId, membership, videos: ownVideos, recordingVideos }: Shown) {
  const phase = usePhase(meeting);
  // useState keeps the answer of the first render. It records whether the reader was here before
  // the start, which the current phase can no longer tell once the session has begun.
  const [isPremiere] = useState(phase === "ahead");
  const videos = videosOf(meeting, { videos: ownVideos, recordingVideos });
  const live = videos.filter(({ isLiveMeetingVideo }) => isLiveMeetingVideo);
  // The live entry is no video to show by itself. Two files and the live entry give 3 > 1, so
  // true; the live entry alone gives 1 > 1, so false.
  const hasVideosToShow = videos.length > live.length;
  const [played, turn] = useLivePlayer({ meeting, personId, membership, hasVideosToShow });
  // The two who are in a call enter its live part from the page: there is no picture to fill the window with.
  const hasPicture = videos.some(({ url }) => url);
  // Replaces the state for display only; the one kept by useLivePlayer remains the call, and turn
  // still acts on that. SET_NOT_STARTED brings up Status, which receives the live entries.
  const state: PlayerState = played.talkNowMeeting && !hasPicture ? ACTIONS.SET_NOT_STARTED : played;
  // isStreaming wants hasEnded as a plain boolean, unlike the method of the same name on the
  // meeting.
  const session = { startsAt: meeting.startsAt, hasEnded: phase === "over" };
  // A premiere needs both halves: the page was open while the session lay ahead, and the session
  // is now neither ahead nor over. Someone who opens the page midway gets false, and the video
  // waits for a click. livestreamEnded is also true when none of the session's own videos is a
  // livestream, an empty list included.
  const stage = {
    ...{ videos, state, turn },
    isPremiere: isPremiere && phase !== "ahead" && phase !== "over",
    hasAutoplay: ownVideos.some(({ isLivestreamEnabled }) => isLivestreamEnabled),
    livestreamEnded: !ownVideos.some((video) => isStreaming(video, session)),
  };
  return { phase, live, state, stage };
}

/**
 * Leaves out stage because Stage alone consumes it.
 */
type PlayerProps = Shown & Omit<ReturnType<typeof usePlayer>, "stage">;

/**
 * Rendered from two places, on the left inside Body and on the right among the extras, depending
 * on the flags of the state. With no profiles it yields false, which React renders as nothing, so
 * no empty heading is left behind.
 */
const Sponsors = ({
  organizationProfiles = [],
  styleName,
}: Pick<Shown, "organizationProfiles" | "styleName">) =>
  organizationProfiles.length > 0 && (
    <Organizations organizationProfiles={organizationProfiles} styleName={styleName} />
  );

/** What the session is about, and who gives it. */
function Body({ phase, live, state, ...props }: PlayerProps) {
  const { meeting, membership, memberships = [], attributes, labels, widgetConfig } = props;
  const { community, personId, isMobile, styleName } = props;
  // A meeting without labelsIds makes the test undefined, so no label passes and the tags are left
  // out.
  const ownLabels = labels.filter(({ _id }) => meeting.labelsIds?.includes(_id));
  // Someone kept from the content after the meeting must not reach it through the downloads
  // either, so this also removes Files, and Status is told of it.
  const isRestricted = state.type === "SET_NO_CONTENT_AFTER_MEETING";
  return (
    <div {...styleName("body")}>
      {state.showStatus && (
        <Status {...{ meeting, membership, personId, phase, live, styleName, isRestricted }} />
      )}
      {ownLabels.length > 0 && (
        <Tags
          labels={ownLabels}
          attributesByLabelSetId={keyBy(attributes, "labelSetId")}
          styleName={styleName}
        />
      )}
      {meeting.description && (
        <Description
          styleName={styleName}
          description={meeting.description}
          isInVideoMode={Boolean(state.showVideo)}
        />
      )}
      <ChosenAttributes {...{ meeting, attributes, labels, widgetConfig, styleName }} />
      {state.showOrganizationOnLeft && <Sponsors {...props} />}
      <Speakers {...{ meeting, memberships, isMobile, styleName }} />
      {!isRestricted && <Files {...{ meeting, community, personId, styleName }} />}
      <ChildMeetings parentId={meeting._id} styleName={styleName} />
    </div>
  );
}

function SessionPage(props: Shown) {
  const { meeting, membership, memberships = [], location, communityId, personId, widgetConfig } = props;
  const { styleName, tagName, style, page, css } = props;
  // The split matters: player is spread into Body, and with stage still inside it Body would
  // receive the videos and turn as well.
  const { stage, ...player } = usePlayer(props);
  const { phase, state } = player;
  // The wide video layout is dropped while the player is small, since the video no longer takes up
  // its place on the page. Audience is skipped for private meetings, where Speakers already lists
  // everybody. The next meeting needs both a visible status and the phase "over", so it does not
  // appear beside a recording that is being shown. Chat and surveys have separate Suspense
  // boundaries, so one that loads slowly does not hold back the other or the rest of the page.
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style} className={state.sectionMarkup}>
      {meeting.canceledAt && <Canceled meeting={meeting} styleName={styleName} />}
      <div {...styleName("session", state.showVideo && !state.pip && "m-video")}>
        {state.showVideo && <Stage {...{ meeting, membership, styleName }} {...stage} />}
        <Body {...props} {...player} />
        <div {...styleName("column")}>
          <div {...styleName("side")}>
            <div {...styleName("facts")}>
              <MeetingMetaInfo meeting={meeting} location={location} styleName={styleName} />
            </div>
            {!widgetConfig.disablePoll && (
              <Suspense fallback={<div className="is-coming" />}>
                <Surveys
                  {...{ communityId, personId, styleName }}
                  entityId={meeting._id}
                  entityCollectionName={COLLECTIONS_NAMES.MEETINGS}
                />
              </Suspense>
            )}
          </div>
          <div {...styleName("extras")}>
            {state.showOrganizationOnRight && <Sponsors {...props} />}
            {!meeting.isPrivate && !widgetConfig.disablePeople && (
              <Audience {...{ meeting, memberships, styleName }} />
            )}
            {state.showStatus && phase === "over" && (
              <NextMeeting here={meeting._id} {...{ communityId, personId, styleName }} />
            )}
          </div>
        </div>
        {!widgetConfig.disableChat && (
          <div {...styleName("chat", !meeting.hasChat() && "m-threads")}>
            <Suspense fallback={<Loading />}>
              <Messages
                forumMode={WIDGET_MODES.INTERPOLATED}
                css={css}
                widgetConfig={widgetConfig}
                page={page}
              />
            </Suspense>
          </div>
        )}
      </div>
    </WidgetFrame>
  );
}

/** Stands in the place of a session that nobody finds. */
const NoSession = ({
  styleName,
  tagName,
  style,
}: Pick<WidgetViewProps, "styleName" | "tagName" | "style">) => (
  <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
    <NotThere subject="session" styleName={styleName} />
  </WidgetFrame>
);

/**
 * For callers that already know there is no session. It wraps the same NoSession that the main
 * widget falls back to, so both notices look alike.
 */
export const NoSessionWidget = styleNames()(NoSession);

/** A session: what it is about, when, where and with whom, and its videos while there are some. */
export const MeetingDetailsWidget = styleNames()(function MeetingDetailsWidget({
  meeting,
  ...props
}: Session & Readonly<{ meeting?: RecordIn<"meetings"> | undefined }>) {
  // These are read without being removed from props, so SessionPage still receives them. personId
  // is also half of the key: "m" and "ann" give "m ann", and when either part changes React
  // remounts the page, dropping the remembered premiere and the chosen video.
  const { styleName, tagName, style, personId } = props;
  // Another session, or another reader, begins anew.
  if (meeting) return <SessionPage key={`${meeting._id} ${personId}`} {...props} meeting={meeting} />;
  // Uses the unwrapped component, because the styleName at hand has already been made by this
  // widget's own styleNames().
  return <NoSession {...{ styleName, tagName, style }} />;
});
