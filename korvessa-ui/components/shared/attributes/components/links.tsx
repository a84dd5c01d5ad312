/*
 * Turns the value of a field into a list in which each link is either a video player or an
 * AppLink. The composers at the end supply community and profile; the profile is narrowed to a
 * member, encrypted by a hook, and handed with the record's own data to interpolateUrl, which
 * builds the address.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { DisplayBlock, toText } from "korvessa-ui/components/shared/attributes/components/display";
import type { DisplayProps } from "korvessa-ui/components/shared/attributes/components/display";
import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import type { Community } from "korvessa-ui/contexts/community";
import { useEncryptedProfile } from "korvessa-ui/hooks/use-encrypted-profile";
import { compose } from "korvessa-ui/util/compose/composer";
import { hasEmbedVideos } from "korvessa-utilities/common/embed-videos";
import { textOf } from "korvessa-utilities/common/operation";
import { interpolateUrl } from "korvessa-utilities/common/url/interpolated-url";
import { LINK_TRACKING_CLASSNAME } from "korvessa-utilities/constants";
import { CORDOVA_BROWSER_TARGETS } from "korvessa-utilities/lib/cordova/cordova";

type Props = DisplayProps &
  Readonly<{
    community: Community;
    communityId: string | null | undefined;
    profile?: CurrentProfile;
  }>;

/** A visitor has nothing to put into a link. */
const memberIn = (profile: CurrentProfile) => (profile && "personId" in profile ? profile : undefined);

function LinksView(props: Props) {
  const {
    value,
    attribute,
    attributeOwner,
    community,
    communityId,
    profile,
    displayAsButton = false,
  } = props;
  const { shouldEmbedVideo = true, name, displayTitle, className } = props;
  const member = memberIn(profile);
  // A hook has to run on every render in the same order, so it is called even when there are no
  // links or shouldEncrypt is not set.
  const encryptedProfile = useEncryptedProfile({ community, communityId, member });
  // The owner's type is unknown, so its fields are read through textOf; of the record, only these
  // three reach the address.
  const owner = {
    _id: textOf(attributeOwner, "_id"),
    name: textOf(attributeOwner, "name"),
    externalId: textOf(attributeOwner, "externalId"),
  };
  const shouldEncrypt = attribute?.shouldEncrypt;
  const { INTERNAL, EXTERNAL } = CORDOVA_BROWSER_TARGETS;
  // Being a button wins over being a player: with displayAsButton even a video address becomes an
  // AppLink. Without a displayName the visible text is the link as stored, before interpolateUrl
  // has filled it in.
  const toLink = (link: string) =>
    !displayAsButton && shouldEmbedVideo && hasEmbedVideos(link) ? (
      <RenderHtml html={link} shouldEmbedVideos />
    ) : (
      <AppLink
        to={interpolateUrl(link, {
          communityId,
          profile: member,
          owner,
          shouldEncrypt,
          encryptedProfile,
        })}
        openInNewTab={attribute?.targetBlank}
        cordovaTarget={attribute?.nativeTargetExternal ? EXTERNAL : INTERNAL}
        className={displayAsButton ? "button m-small" : undefined}
      >
        <span>{attribute?.displayName || link}</span>
      </AppLink>
    );
  // A single address and a list are treated alike, and empty or unusable entries vanish: "a" gives
  // ["a"], and ["a", null, 7] gives ["a", "7"]. Only one level of nesting is opened, so a list
  // inside the list is dropped.
  const links = [value].flat().flatMap((link) => toText(link) || []);
  return (
    <DisplayBlock
      {...{ name, displayTitle, className }}
      kind={`${LINK_TRACKING_CLASSNAME} widget-attribute_links`}
    >
      <ul>
        {links.map((link, position) => (
          // The same address may stand there twice.
          <li key={position}>{toLink(link)}</li>
        ))}
      </ul>
    </DisplayBlock>
  );
}

/** Links with the viewer's and the record's own data in their addresses, and players for videos. */
export const Links = compose(communityAware({ callerName: "Links" }), currentPersonAware())(LinksView);

export default Links;
