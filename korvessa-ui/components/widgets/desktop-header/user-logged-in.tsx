/*
 * Draws the signed-in part of the header's strip: the toggle for taking calls, the bell with its
 * count of unread notifications, and the account menu. The first two and the menu's label are read
 * from the member that memberProfile makes of the profile, while the menu's entries are the
 * navLinks found for the account widget's id. Both the bell and the menu are there even when no
 * member comes out, with defaults in place of the member's details.
 */
import type NavLink from "korvessa-collections/models/nav-link";
import { Portrait } from "korvessa-ui/components/person/portrait";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { DropDown } from "korvessa-ui/components/shared/drop-down";
import { Icon } from "korvessa-ui/components/shared/icon";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { MenuLink } from "korvessa-ui/components/shared/nav-menu";
import { communityAware } from "korvessa-ui/composers/community-aware";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withMenu } from "korvessa-ui/composers/with-nav-links-data/with-menu";
import { compose } from "korvessa-ui/util/compose/composer";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { CONFIGS } from "korvessa-utilities/constants/system-pages";
import { Suspense } from "korvessa-vendor/react";

/** Few answer the calls to a booth: others do without this code. */
const TalkNowActiveToggle = lazyPart(() =>
  import("korvessa-ui/components/talk-now/active-toggle").then((module) => ({
    default: module.TalkNowActiveToggle,
  })),
);

/**
 * The header passes styleName and a widgetConfigId that is not listed here, because the wrappers
 * take it to find navLinks.
 */
type Props = Readonly<{
  styleName: StyleName;
  profile?: CurrentProfile;
  /** Those of the account menu. */
  navLinks: readonly NavLink[];
}>;

/**
 * The largest count written out in the badge: 99 shows as 99, and 100 as 99+. The label for screen
 * readers keeps the exact number.
 */
const HIGHEST = 99;

/** Somebody's notifications, and the menu of what is their own. */
function UserLoggedIn({ styleName, profile, navLinks }: Props) {
  // May be empty. The toggle and the portrait are then left out, and the two values below fall
  // back.
  const member = memberProfile(profile);
  // Zero stands for no member or no count as well. It hides the badge and shortens the bell's
  // label to its plain form.
  const unread = member?.unreadNotificationsCount ?? 0;
  // The test is || and not ??, so that an empty full name gives way to the default too.
  const name = member?.getFullName() || "My account";
  // The toggle's Suspense has no fallback, so nothing shows in its place while the code loads. The
  // menu is a flat list: links marked isParent are filtered out instead of being opened into
  // submenus.
  return (
    <>
      {member?.canBeInBoothForTalkNow() && (
        <Suspense>
          <TalkNowActiveToggle profile={member} />
        </Suspense>
      )}
      <AppLink
        {...styleName("notifications")}
        to={CONFIGS.NOTIFICATIONS.route}
        aria-label={unread > 0 ? `Notifications, ${unread} unread` : "Notifications"}
      >
        <Icon name="far fa-bell" />
        {unread > 0 && <span {...styleName("count")}>{unread > HIGHEST ? `${HIGHEST}+` : unread}</span>}
      </AppLink>
      <DropDown
        As="div"
        data-cy="account-menu"
        label={
          <>
            {member && <Portrait person={member} photoUrl={member.photoUrl()} className="portrait" />}
            <span>{name}</span>
            <Icon name="fas fa-caret-down" />
          </>
        }
        parts={{
          around: styleName("account"),
          button: styleName("accountButton"),
          list: styleName("dropdown"),
        }}
      >
        {navLinks
          .filter(({ isParent }) => !isParent)
          .map((link) => (
            <li key={link._id}>
              <MenuLink link={link} part="dropdownItem" styleName={styleName} isCurrent={false} />
            </li>
          ))}
      </DropDown>
    </>
  );
}

/** Given the id that the links of the account menu belong to. */
export default compose(communityAware({ callerName: "UserLoggedIn" }), withMenu())(UserLoggedIn);
