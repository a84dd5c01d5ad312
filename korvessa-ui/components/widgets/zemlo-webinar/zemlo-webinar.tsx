/*
 * Decides which face of a meeting a member sees: recording, notice that there is no live video,
 * live player or reception. Joining and leaving only write to the store's zoom state; mapState
 * turns that back into joined and hasReduxJoinUrl, and show picks the view from them. The
 * composers add the community, styles, permission and store props before Webinar runs. The isSame
 * check stands both outside and inside them, comparing props by identity but arrays by their
 * elements, so a new array of the same records redraws nothing.
 */
import appActions from "korvessa-ui/actions/app-actions";
import { setJoined, setJoinUrl } from "korvessa-ui/actions/zoom";
import { checkIn } from "korvessa-ui/components/widgets/meeting-details/check-in";
import { usePhase } from "korvessa-ui/components/widgets/meeting-details/use-live-player";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { ZEMLOReception } from "korvessa-ui/components/widgets/zemlo-webinar/reception";
import {
  ZEMLORecordingVideoPlayer,
  ZEMLOVideoPlayer,
} from "korvessa-ui/components/widgets/zemlo-webinar/video-players";
import { wayInFor } from "korvessa-ui/components/widgets/zemlo-webinar/way-in";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { withIsAllowed } from "korvessa-ui/containers/helpers/permissions/with-is-allowed";
import type { Community } from "korvessa-ui/contexts/community";
import type { AppDispatch, StoreState } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { isEqualWith } from "korvessa-vendor/lodash";
import { memo } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";

type Given = WidgetViewProps<"ZemloWebinar"> &
  Readonly<{
    meeting: RecordIn<"meetings">;
    community: Community;
    personId?: string | null | undefined;
    userMembership?: RecordIn<"meetings-memberships"> | undefined;
    /**
     * Decides, together with isAllowed, whether registering is offered; the way in comes from
     * userMembership instead.
     */
    hasMembership: boolean;
    isPreview: boolean;
    profiles: readonly RecordIn<"people-profiles">[];
    isAllowed: boolean;
    /**
     * True for a URL of whichever meeting, so it says nothing about this one without joined.
     */
    hasReduxJoinUrl: boolean;
    /**
     * True only while the store names this very meeting as the joined one.
     */
    joined: boolean;
    addMembership: (seat: Readonly<{ meetingId: string; personId: string }>) => Promise<unknown>;
    /**
     * Null clears the URL, which takes the live player away.
     */
    setZoomIframeURL: (joinUrl: string | null) => unknown;
    setJoined: (meetingId: string | null) => unknown;
  }>;

function Webinar(props: Given) {
  const { meeting, personId, userMembership, hasMembership, isPreview, profiles, isAllowed, joined } = props;
  const { hasReduxJoinUrl, addMembership, setZoomIframeURL, styleName, tagName, style } = props;
  // This is a hook, so it must run on each render, before show chooses a view.
  const isOver = usePhase(meeting) === "over";
  const { _id: meetingId } = meeting;
  // Undefined until the membership carries a link; join then does nothing.
  const wayIn = wayInFor(userMembership);

  // Records the visit and marks the meeting as joined. Without a way in, or in a preview, neither
  // the check-in nor the store is touched.
  const join = (): void => {
    if (!wayIn || isPreview) return;
    checkIn(meetingId);
    // A link that cannot be framed stores null, which also drops a URL left by another meeting.
    // Then joined is true and hasReduxJoinUrl false, so the reception stays, with hasJoined set,
    // and no iframe is drawn.
    setZoomIframeURL(wayIn.isFramed ? wayIn.url : null);
    props.setJoined(meetingId);
  };
  // Undoes both writes of join. If joined stayed set, the reception would still be told that the
  // member has joined.
  const leave = (): void => {
    props.setJoined(null);
    setZoomIframeURL(null);
  };
  // Needs a person to register. Nothing is set on success: canRegister turns false once
  // hasMembership arrives as true through the props.
  const register = (): void => {
    if (!personId || isPreview) return;
    // What went wrong stands in a flash already.
    addMembership({ meetingId, personId }).catch(() => {});
  };

  // The order of these checks matters, as the first that fits wins.
  const show = () => {
    // Comes first, so a member who is still marked as joined sees the recording once the meeting
    // is over.
    if (isOver)
      return (
        <ZEMLORecordingVideoPlayer
          meeting={meeting}
          community={props.community}
          personId={personId}
          styleName={styleName}
        />
      );
    // A preview passes this check, so an editor sees the reception even for a meeting without the
    // service.
    if (!meeting.enabledForZEMLO && !isPreview)
      return (
        <div {...styleName("reception")}>
          <h2 {...styleName("title")}>{meeting.name}</h2>
          <p className="webinar_advice">
            <FormattedMessage
              id="webinar.no.service"
              defaultMessage="This meeting has no live video. Its organisers have not connected it to a video service."
            />
          </p>
        </div>
      );
    // Both are needed: joined ties the state to this meeting, and the URL tells that it can be
    // shown in the page.
    if (joined && hasReduxJoinUrl)
      return <ZEMLOVideoPlayer name={meeting.name ?? ""} styleName={styleName} onLeave={leave} />;
    return (
      <ZEMLOReception
        {...{ meeting, personId, profiles, styleName, wayIn }}
        membership={userMembership}
        canRegister={isAllowed && !hasMembership}
        hasJoined={joined}
        onRegister={register}
        onJoin={join}
      />
    );
  };
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
      {show()}
    </WidgetFrame>
  );
}

/** Lists that hold the same records are the same. Whatever else changes on the page leaves the player alone. */
const isSame = (before: object, after: object): boolean =>
  isEqualWith(before, after, (one: unknown, other: unknown, key) =>
    key === undefined || Array.isArray(one) ? undefined : Object.is(one, other),
  );

/**
 * The meeting may be absent here, and mapState has to cope with that.
 */
type OfMeeting = Readonly<{ meeting?: RecordIn<"meetings"> | undefined }>;

/**
 * The Boolean(meeting) guard matters: with neither a zoom state nor a meeting, both sides of the
 * comparison would be undefined, hence equal, and the view would count as joined.
 */
const mapState = ({ zoom }: StoreState, { meeting }: OfMeeting) => ({
  hasReduxJoinUrl: Boolean(zoom?.get("joinUrl")),
  joined: Boolean(meeting) && zoom?.get("joined") === meeting?._id,
});

const mapDispatch = (dispatch: AppDispatch) => ({
  // The result of dispatch is returned because register calls catch on it, so the action has to
  // give a promise.
  addMembership: (seat: Readonly<{ meetingId: string; personId: string }>) =>
    dispatch(appActions.getAction("memberships", "create")(seat)),
  setZoomIframeURL: (joinUrl: string | null) => dispatch(setJoinUrl(joinUrl)),
  setJoined: (meetingId: string | null) => dispatch(setJoined(meetingId)),
});

/** The live part of a meeting: its reception, the meeting itself, and its recording. */
const ZemloWebinar = memo(
  compose(
    communityAware({ callerName: "ZEMLOWebinar" }),
    styleNames(),
    withIsAllowed({
      target: TARGET_ROLES.MEETINGS_MEMBERSHIP,
      can: [CRUD.CREATE],
      group: GROUPS.MEETINGS,
    }),
    withReduxConnect(mapState, mapDispatch),
  )(memo(Webinar, isSame)),
  isSame,
);

export default ZemloWebinar;
