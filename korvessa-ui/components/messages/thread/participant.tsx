import { Portrait } from "korvessa-ui/components/person/portrait";
import { ViewProfileButton } from "korvessa-ui/components/shared/cards/buttons/view-profile";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { compose } from "korvessa-ui/util/compose/composer";
import { _console } from "korvessa-utilities/common/console";
import { cropImage } from "korvessa-utilities/common/images";
import { DEFAULT_PROFILE_IMAGE_URL } from "korvessa-utilities/constants/people";

type Props = Readonly<{
  appRouter: AppRouter;
  profile?: RecordIn<"people-profiles"> | undefined;
  /** Whether name and picture lead to the person's page. */
  clickable?: boolean | undefined;
  linkTarget?: string | undefined;
  /** Whether the name is reached by keyboard. Not where it is only read out, or stands in many lines. */
  isTabStop?: boolean | undefined;
  /** Says for whom the person works. */
  showExtra?: boolean | undefined;
}>;

const AVATAR = { width: 38, height: 38 } as const;

/** The picture as messages show it; nothing for somebody without one. */
export const avatarOf = (profile: RecordIn<"people-profiles">): string | undefined => {
  const url = profile.photoUrl();
  return url && url !== DEFAULT_PROFILE_IMAGE_URL ? cropImage(url, AVATAR) : undefined;
};

/** Stands for somebody who was removed from the event or is hidden from the reader. */
export const Unknown = () => (
  <div className="profile">
    <Portrait className="avatar avatar-img" person={{}} />
    <div className="info">
      <div className="name">Unknown person</div>
    </div>
  </div>
);

/** Who has written a message, or with whom a conversation is. */
function MessageParticipant({
  appRouter,
  profile,
  clickable = false,
  linkTarget,
  isTabStop = clickable,
  showExtra = false,
}: Props) {
  if (!profile) return null;
  const name = profile.getFullName();
  if (!name || !profile.photoUrl() || !profile.personId) {
    _console.error("No participant profile data.", profile, new Error("No participant profile data.").stack);
    return null;
  }
  const button = { appRouter, recipientId: profile.personId, renderWithDiv: true, clickable, linkTarget };
  return (
    <div className="profile">
      <ViewProfileButton {...button} className="avatar">
        <Portrait className="avatar-img" person={profile} photoUrl={avatarOf(profile)} />
      </ViewProfileButton>
      <div className="info">
        <ViewProfileButton {...button} className="name" isTabStop={isTabStop}>
          {name}
        </ViewProfileButton>
        {showExtra && profile.companyName && <div className="company">{profile.companyName}</div>}
      </div>
    </div>
  );
}

export default compose(withAppRouter(), styleNames())(MessageParticipant);
