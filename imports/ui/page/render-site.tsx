import { DocumentHead } from "imports/ui/page/document-head";
import type { ShownPage } from "imports/ui/page/document-head";
import { withRegistrationRedirect } from "imports/ui/page/with-registration-redirect";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { Community } from "korvessa-ui/contexts/community";
import type { RouteParams } from "korvessa-ui/router/routes";
import { compose } from "korvessa-ui/util/compose/composer";
import type { PropsWithChildren } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Readonly<{ community: Community | undefined; page: ShownPage | undefined; routeParams: RouteParams }>
>;

/** A community's site around one of its pages. */
export const RenderSite = compose(
  currentPersonAware(),
  withRegistrationRedirect(),
)(({ community, page, routeParams, children }: Props) => (
  <>
    <DocumentHead community={community} page={page} routeParams={routeParams} />
    {children}
  </>
));

export default RenderSite;
