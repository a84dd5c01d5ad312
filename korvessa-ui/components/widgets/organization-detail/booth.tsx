/*
 * Builds the side column of an organisation's page: picture, name and place, then the ways to meet
 * it live, its starred documents and its people. The organisation's id, the community and the
 * widget's settings are handed to the parts, which decide for themselves whether they have
 * something to show. Whether calls are possible is worked out once here and shared, so that the
 * section for calls and the list of people agree on who appears where.
 */
import { FilesList } from "korvessa-ui/components/files/files-list";
import type { FilesListProps } from "korvessa-ui/components/files/files-list";
import { OrganizationImage } from "korvessa-ui/components/organization/organization-image";
import { Icon } from "korvessa-ui/components/shared/icon";
import { MeetUsLiveContainer } from "korvessa-ui/components/widgets/organization-detail/meet-us-live";
import { Staff } from "korvessa-ui/components/widgets/organization-detail/staff";
import { TalkNowContainer } from "korvessa-ui/components/widgets/organization-detail/talk-now";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { PlaceName } from "korvessa-ui/containers/maps/place-name";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import type { ComponentProps } from "korvessa-vendor/react";

type Props = Readonly<{
  organization: RecordIn<"organizations">;
  /**
   * Supplies the name and picture shown here, while the organisation itself supplies the id for
   * the parts below.
   */
  profile: RecordIn<"organizations-profiles">;
  /**
   * Null and undefined both leave out the line with the place; the name stands alone then.
   */
  location?: RecordIn<"resources-locations"> | null | undefined;
  /** The documents with a star, and how they are listed. */
  files: NonNullable<FilesListProps["nonVideos"]>;
  /**
   * The two omitted props are set by the booth itself, which lists only documents here.
   */
  list: Omit<FilesListProps, "nonVideos" | "nonVideosOnly">;
  tradeshowHelpText?: string | undefined;
  widgetConfig: RecordIn<"widgetConfigs">;
  community: Community;
  communityId: string;
  personId?: string | null | undefined;
  isMobile?: boolean | undefined;
  css?: ComponentProps<typeof MeetUsLiveContainer>["css"];
  styleName: StyleName;
}>;

const { TALK_NOW, TRADE_SHOW } = COMMUNITY_FEATURES;

/** Where an organisation is found, on the spot and live, and whom one meets there. */
export function Booth({ organization, profile, location, files, list, tradeshowHelpText, ...rest }: Props) {
  // These props are mostly passed on; those taken apart above are used by the booth itself or
  // reshaped for one part.
  const { widgetConfig, community, communityId, personId, isMobile, css, styleName } = rest;
  const { _id: organizationId } = organization;
  // Both features have to be on: with only one of them, every answers false and the section for
  // calls is missing. The staff list gets the same value, and leaves out those who answer calls
  // only when this is true and there is a next session.
  const hasCalls = [TALK_NOW, TRADE_SHOW].every((feature) => community.isSomeFeatureEnabled(feature));
  return (
    <aside {...styleName("aside")}>
      <OrganizationImage {...styleName("picture")} photoUrl={profile.photoUrl()} alt="" />
      <p {...styleName("meta")}>
        <strong>{profile.name}</strong>
        {location && (
          <>
            <br />
            <Icon name="far fa-map-marker-alt" /> <PlaceName location={location} />
          </>
        )}
      </p>
      <MeetUsLiveContainer {...{ organizationId, widgetConfig, css, tradeshowHelpText }} />
      {hasCalls && (
        <TalkNowContainer
          {...{ organization, personId, communityId, community, isMobile, widgetConfig, css }}
        />
      )}
      {files.length > 0 && (
        <section>
          <h3 {...styleName("heading")}>
            <Icon name="far fa-star" /> Take a look
          </h3>
          <FilesList {...list} nonVideos={files} nonVideosOnly />
        </section>
      )}
      <Staff {...{ organizationId, communityId, community, hasCalls, isMobile, styleName }} />
    </aside>
  );
}
