/*
 * Lists the sponsors of a session, each as a link to its organization's page with picture and
 * name. The picture has an empty alt text because the name stands right beside it, and a screen
 * reader would otherwise announce it twice.
 */
import { OrganizationImage } from "korvessa-ui/components/organization/organization-image";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { FormattedMessage } from "korvessa-vendor/react-intl";

type Props = Readonly<{
  /**
   * organizationId serves as both list key and link target, so it must be unique here. photoUrl is
   * a method, name a plain value.
   */
  organizationProfiles: readonly Pick<
    RecordIn<"organizations-profiles">,
    "organizationId" | "photoUrl" | "name"
  >[];
  styleName: StyleName;
}>;

/** Who presents the session. */
export const Organizations = ({ organizationProfiles, styleName }: Props) => (
  <div {...styleName("zemloOrganizations")}>
    <FormattedMessage id="sponsored.by" defaultMessage="Sponsored by:" />
    <ul className="organization-list">
      {organizationProfiles.map((profile) => (
        <li key={profile.organizationId}>
          <AppLink to={`/organizations/${profile.organizationId}`}>
            <OrganizationImage photoUrl={profile.photoUrl()} alt="" />
            {profile.name}
          </AppLink>
        </li>
      ))}
    </ul>
  </div>
);
