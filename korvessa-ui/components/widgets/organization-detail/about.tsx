/*
 * Lays out the main column about an organisation: description, films, polls, attributes and
 * sessions, in that order. It fetches nothing itself but arranges what its props bring, and leaves
 * out the parts that have no content. The caller has already sorted the films and cut the sessions
 * to their limit.
 */
import { HTMLComponent } from "korvessa-ui/components/shared/attributes/components/html";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { VideoCarousel } from "korvessa-ui/components/shared/video-carousel";
import { VideoPlayer } from "korvessa-ui/components/shared/video-player";
import { Attributes } from "korvessa-ui/components/widgets/organization-detail/attributes";
import { Showcase } from "korvessa-ui/components/widgets/organization-detail/showcase";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { FileLists } from "korvessa-ui/containers/widgets/files-list/sort-files";
import { LINK_TRACKING_CLASSNAME } from "korvessa-utilities/constants";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { Suspense } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

/**
 * Loaded on first use, so an organisation without polls does not fetch this code.
 */
const Surveys = lazyPart(() => import("korvessa-ui/components/surveys/survey"));

type Props = ComponentProps<typeof Attributes> &
  Readonly<{
    /**
     * The polls are looked up by this id in the collection of profiles, so it must be the id of
     * the profile and not that of the organisation.
     */
    profileId: string;
    /**
     * Undefined or empty leaves out the whole block.
     */
    description: string | undefined;
    /** The videos with a star, in their order. */
    films: FileLists["videos"];
    /**
     * Shown as it comes; an empty list leaves out the heading as well.
     */
    showcase: readonly RecordIn<"meetings">[];
    hasPolls: boolean;
    communityId: string;
    personId: string | null | undefined;
    styleName: StyleName;
  }>;

/** What an organisation says of itself, with its films, polls and sessions. */
export function About(props: Props) {
  const { profileId, description, films, showcase, hasPolls, communityId, personId, styleName } = props;
  // These three go on to the attributes, which get their styleName from their own wrapper and not
  // from here.
  const { attributesData, page, css } = props;
  // Splits off the first film to tell three cases apart. No film leaves film undefined and shows
  // nothing, one film gives a plain player, and three give a carousel with film as the first and
  // two in more.
  const [film, ...more] = films;
  return (
    <>
      {description && (
        <div {...styleName("description", LINK_TRACKING_CLASSNAME)}>
          <HTMLComponent value={description} styleName={styleName} />
        </div>
      )}
      {film && more.length === 0 && (
        <div {...styleName("film")}>
          <VideoPlayer video={film} isDownloadable={film.isDownloadEnabled} />
        </div>
      )}
      {film && more.length > 0 && <VideoCarousel videos={[film, ...more]} styleName={styleName} />}
      {hasPolls && (
        <Suspense>
          <Surveys
            {...{ communityId, personId, styleName }}
            entityId={profileId}
            entityCollectionName={COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES}
          />
        </Suspense>
      )}
      <Attributes attributesData={attributesData} page={page} css={css} />
      {showcase.length > 0 && <Showcase meetings={showcase} styleName={styleName} />}
    </>
  );
}
