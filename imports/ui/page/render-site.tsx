/*
 * Lays out the parts around a page: head, skip link, pop-ups, the page itself and the connection
 * bar. The composers run first, so the current person's profile is known and somebody unregistered
 * can be redirected from any page drawn here.
 */
import { DocumentHead } from "imports/ui/page/document-head";
import type { ShownPage } from "imports/ui/page/document-head";
import { ConnectionBar, SkipLink } from "imports/ui/page/page-aids";
import type PopUpsOfMember from "imports/ui/page/pop-ups";
import { withRegistrationRedirect } from "imports/ui/page/with-registration-redirect";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import type { Community } from "korvessa-ui/contexts/community";
import type { RouteParams } from "korvessa-ui/router/routes";
import { compose } from "korvessa-ui/util/compose/composer";
import { loadAfterStart } from "korvessa-utilities/common/app-ready";
import { lazy, Suspense } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";

/**
 * The promise resolves with the whole module, and lazy takes its default export, so the pop-ups
 * must stay a default export.
 */
const PopUps = lazy(
  () =>
    new Promise<{ default: typeof PopUpsOfMember }>((resolve) => {
      // The import begins only when loadAfterStart calls back; until then Suspense, having no
      // fallback, shows nothing in that place.
      loadAfterStart(() => import("imports/ui/page/pop-ups").then(resolve));
    }),
);

type Props = PropsWithChildren<
  Readonly<{
    community: Community | undefined;
    page: ShownPage | undefined;
    routeParams: RouteParams;
    location: Readonly<{ pathname: string }>;
    /**
     * Pop-ups need a profile with a membership key. They are keyed by its _id, so a change of
     * person starts them afresh.
     */
    profile?: CurrentProfile;
  }>
>;

/** A community's site around one of its pages. */
export const RenderSite = compose(
  currentPersonAware(),
  withRegistrationRedirect(),
)(({ community, page, routeParams, location, profile, children }: Props) => (
  <>
    <DocumentHead community={community} page={page} routeParams={routeParams} />
    <SkipLink pathname={location.pathname} />
    {community && profile && "membership" in profile && (
      <Suspense>
        <PopUps key={profile._id} community={community} profile={profile} />
      </Suspense>
    )}
    {children}
    <ConnectionBar />
  </>
));
