/*
 * Writes the title, meta tags and icon links for the shown page and reports the visit to the
 * statistics. Head takes the page's meta from the store and joins it with the community and page
 * passed in to choose a title. SubjectTitle takes over where the page has no title of its own and
 * a subject's name may be had from the route. An effect beside the drawing reports a view when the
 * path has changed.
 */
import { PageTitle } from "imports/ui/page/page-title";
import { getCollection } from "korvessa-platform/collection/registry";
import { tryToRegisterOrganizationPassiveLead } from "korvessa-ui/actions/passive-leads";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { Community } from "korvessa-ui/contexts/community";
import { useAnalytics, useLinkClickStatistics } from "korvessa-ui/hooks/use-analytics";
import { useSubjectName } from "korvessa-ui/hooks/use-subject-name";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { RouteParams } from "korvessa-ui/router/routes";
import type { StoreState } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import { sendEventToAnalytics } from "korvessa-utilities/common/google-analytics";
import { cropImage } from "korvessa-utilities/common/images";
import { logAnalytics } from "korvessa-utilities/common/logs/analytics";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import { isApp } from "korvessa-utilities/lib/app/is-app";
import { Suspense, useEffect, useRef } from "korvessa-vendor/react";

const ICON_SIZES = [16, 32, 57, 60, 72, 76, 96, 114, 120, 128, 144, 152, 196];

export type ShownPage = Readonly<{
  _id?: string;
  name?: string | null | undefined;
  systemPageType?: SystemPageType | null | undefined;
  isHideAdminNav?: boolean | null | undefined;
}>;

type Props = Readonly<{
  community?: Community | undefined;
  page?: ShownPage | undefined;
  routeParams: RouteParams;
  /**
   * The id tells which page the title was set for; Head compares it before using the title.
   */
  pageMeta: Readonly<{ id?: string; title?: string }> | undefined;
  personId: string | null | undefined;
}>;

type TitleProps = Readonly<{ community: Community; pageName: string; routeParams: RouteParams }>;

/** A page about somebody or something is called after them. */
function SubjectTitle({ community, pageName, routeParams }: TitleProps) {
  // With || an empty subject name falls back to the page's name too, which ?? would let through.
  const name = useSubjectName(routeParams) || pageName;
  return <PageTitle>{`${community.name}: ${name}`}</PageTitle>;
}

/** Every page's title, description and icons. It also counts the page's views. */
function Head({ community, page, routeParams, pageMeta, personId }: Props) {
  const faviconId = community?.faviconImageId;
  // The lookup is tracked, so the icon links appear once the image's record arrives. Without an id
  // nothing is looked up and no icon link is drawn.
  const favicon = useTracker(
    () => (faviconId ? getCollection(COLLECTIONS_NAMES.IMAGES).findOne(faviconId)?.url : undefined),
    [faviconId],
  );
  // A title left in the store by another page has a different id and is ignored. If there is no
  // page and the meta has no id, both sides are undefined and equal, so a title set for an address
  // without a page still counts.
  const ownTitle = pageMeta?.id === page?._id ? pageMeta?.title : undefined;
  // What the outside services count by says no names of people.
  const title = community ? `${community.name}: ${ownTitle || (page?.name ?? "")}` : "";
  useLinkClickStatistics();
  const analytics = useAnalytics();

  // The path last reported; a ref, because changing it must not draw again.
  const lastPathRef = useRef<string>(undefined);
  // Without a dependency list this runs after every drawing, and the ref lets only a changed path
  // through. Going from /a to /b and back to /a reports three times, while a new query on /a
  // reports nothing.
  useEffect(() => {
    const { href, pathname } = window.location;
    if (lastPathRef.current === pathname) return;
    lastPathRef.current = pathname;
    if (!isApp) return;
    // Visitors have no part in the statistics.
    if (personId) analytics.track("PAGE_VIEW", { page_id: page?._id });
    // Unlike the tracking above, the calls from here on are also made when there is no person.
    tryToRegisterOrganizationPassiveLead({ params: routeParams }, personId, page);
    logAnalytics("pageview", pathname);
    sendEventToAnalytics("page_view", { page_title: title, page_location: href, page_path: pathname });
  });

  // The two title branches exclude each other. Community "Expo" with page "Agenda" and no own
  // title gives "Expo: Agenda" until a subject's name replaces "Agenda"; an own title "Hall 2"
  // gives "Expo: Hall 2" at once. Without a community the title is empty.
  return (
    <>
      {/* Where no page is, what stands there says so in a title of its own. */}
      {community && page && !ownTitle && (
        <Suspense fallback={<title>{title}</title>}>
          <SubjectTitle community={community} pageName={page.name ?? ""} routeParams={routeParams} />
        </Suspense>
      )}
      {(!community || ownTitle) && <PageTitle>{title}</PageTitle>}
      {community && <meta name="description" content={community.description ?? ""} />}
      {community && <meta name="keywords" content={community.keywords ?? ""} />}
      {favicon &&
        ICON_SIZES.map((size) => (
          <link
            key={size}
            rel="apple-touch-icon-precomposed"
            sizes={`${size}x${size}`}
            href={cropImage(favicon, { width: size, height: size, format: "png" })}
          />
        ))}
      {favicon && <link rel="shortcut icon" type="image/x-icon" href={favicon} />}
    </>
  );
}

/**
 * The store and the current person fill in pageMeta and personId, so the caller passes just
 * community, page and routeParams.
 */
export const DocumentHead = compose(
  withReduxConnect(({ meta }: StoreState) => ({ pageMeta: meta.get("page") })),
  currentPersonAware(),
)(Head);
