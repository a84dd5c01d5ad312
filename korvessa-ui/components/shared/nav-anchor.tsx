/*
 * Renders a menu link as an anchor and fills in the places of its address that wait for data. An
 * address with a "{" goes through PersonalLink, which gathers the community's id and the member's
 * profile and hands them to interpolateUrl; one without goes straight to AppLink.
 */
import type NavLink from "korvessa-collections/models/nav-link";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { AppLinkProps } from "korvessa-ui/components/shared/app-link";
import { getRouteFromNavLink } from "korvessa-ui/components/shared/nav-link";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useEncryptedProfile } from "korvessa-ui/hooks/use-encrypted-profile";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { interpolateUrl } from "korvessa-utilities/common/url/interpolated-url";

type PersonalProps = AppLinkProps & Readonly<{ to: string; shouldEncrypt: boolean }>;

/** A link whose address has places for data of the member who follows it. */
function PersonalLink({ to, shouldEncrypt, ...rest }: PersonalProps) {
  const community = useCommunity();
  const communityId = community?._id;
  const profile = memberProfile(useCurrentUser().profile);
  // Hooks have to run on every render, so useEncryptedProfile is called even without
  // shouldEncrypt, but then it gets no member.
  const member = shouldEncrypt ? profile : undefined;
  const encryptedProfile = useEncryptedProfile({ community, communityId, member });
  return (
    <AppLink {...rest} to={interpolateUrl(to, { communityId, profile, shouldEncrypt, encryptedProfile })} />
  );
}

type Props = Omit<AppLinkProps, "to" | "openInNewTab"> &
  Readonly<{
    link: Pick<NavLink, "getPath" | "openInNewTab" | "shouldEncrypt">;
    isPreview?: boolean | undefined;
  }>;

/** Leads where a link of a menu leads. */
export function NavAnchor({ link, isPreview = false, ...rest }: Props) {
  const to = getRouteFromNavLink(link);
  // In a preview the link keeps to the same tab, whatever it is set to.
  const props = { ...rest, openInNewTab: Boolean(link.openInNewTab && !isPreview) };
  // Choosing between two components keeps the hooks of PersonalLink away from plain links. A
  // missing address takes the second way.
  return to?.includes("{") ? (
    <PersonalLink {...props} to={to} shouldEncrypt={Boolean(link.shouldEncrypt)} />
  ) : (
    <AppLink {...props} to={to} />
  );
}
