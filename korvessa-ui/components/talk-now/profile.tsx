/*
 * Shows the upper part of a ringing call's window: a tile for the other side above the buttons
 * that answer the call. isResponder splits the two views, so whoever is called gets Accept and
 * Decline, while the caller gets Hang Up. The buttons come from the ActionButton handed in, which
 * receives one of the shared response codes as its action. No state is kept here, so what is shown
 * follows from the props alone.
 */
import { Person } from "korvessa-ui/components/person/person";
import type { ActionButton as ActionButtonOfCall } from "korvessa-ui/components/talk-now/popup-action";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { cropImage } from "korvessa-utilities/common/images";
import { TALK_NOW_RESPONSES } from "korvessa-utilities/constants/talk-now";

const { ACCEPT, DECLINE, HANGUP } = TALK_NOW_RESPONSES;

/**
 * Shared by the person's tile and the booth's, so that both look alike. The photo of each has
 * already gone through cropImage below, with its own size limits.
 */
const TILE = { enableRibbons: false, enableLink: false, skipCropping: true } as const;

type Props = Readonly<{
  styleName: StyleName;
  isResponder: boolean;
  /** The other side, when it is known. */
  profileToShow?: RecordIn<"people-profiles"> | undefined;
  ActionButton: ActionButtonOfCall;
  organizationProfile?: RecordIn<"organizations-profiles"> | undefined;
  /**
   * Runs as the onResponse of Hang Up. When it is absent the prop is left out altogether, not
   * passed as undefined.
   */
  hangUp?: () => void;
}>;

/** With whom a call is, and what can be answered to it. */
export function TalkNowProfile({
  styleName,
  isResponder,
  profileToShow,
  ActionButton,
  organizationProfile,
  hangUp,
}: Props) {
  // A known profile wins for both sides. Without one, a caller sees the booth's name and photo
  // with a waiting line in place of a title, provided the booth's profile is there. A responder
  // without a known caller gets an empty tile, yet can still accept or decline.
  return (
    <>
      <div className="talkNow_profile">
        {profileToShow ? (
          <Person
            {...TILE}
            styleName={styleName}
            className="m-center"
            profile={profileToShow}
            photoUrl={cropImage(profileToShow.photoUrl(), { width: 100, height: 100, fit: "max" })}
            displayAttributeKeys={["firstName", "lastName", "title", "companyName"]}
          />
        ) : (
          !isResponder &&
          organizationProfile && (
            <Person
              {...TILE}
              styleName={styleName}
              className="m-center talkNow_profile-org"
              profile={{
                firstName: organizationProfile.getFullName(),
                ...{ title: "Waiting for available staff..." },
              }}
              photoUrl={cropImage(organizationProfile.photoUrl(), { width: 100, height: 90, fit: "max" })}
              displayAttributeKeys={["firstName", "title"]}
            />
          )
        )}
      </div>
      <div className="talkNow_actions">
        {isResponder ? (
          <>
            <ActionButton className="m-success m-small" text="Accept" action={ACCEPT} />
            <ActionButton className="m-danger m-small" text="Decline" action={DECLINE} />
          </>
        ) : (
          <ActionButton
            className="m-outline m-inline-icon m-small"
            text="Hang Up"
            action={HANGUP}
            {...(hangUp && { onResponse: hangUp })}
          />
        )}
      </div>
    </>
  );
}
