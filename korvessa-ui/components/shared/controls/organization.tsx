/*
 * Builds the wrapper that gives a control the viewer's data, an organisation id and that
 * organisation's profile. The id is settled before withOrganization, which needs it to find the
 * profile.
 */
import { viewerAware } from "korvessa-ui/components/shared/controls/recipient";
import type { ViewerData } from "korvessa-ui/components/shared/controls/recipient";
import { anewFor } from "korvessa-ui/composers/anew-for";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { withOrganization } from "korvessa-ui/containers/helpers/organizations";
import { useRouteParams } from "korvessa-ui/hooks/use-route-params";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";

type Given = Readonly<{ overrideOrganizationId?: string | undefined }>;

export type OrganizationData = ViewerData &
  Readonly<{
    /**
     * Both fields may be missing: the wrapper is told neither to block nor to warn, so the
     * controls have to cope without them.
     */
    organizationId?: string | undefined;
    organizationProfile?: RecordIn<"organizations-profiles"> | undefined;
  }>;

/**
 * Callers see this typed signature, while the implementation below returns unknown and needs no
 * cast.
 */
function bringOrganization(): Composer<OrganizationData, Given>;
function bringOrganization(): unknown {
  return compose(
    viewerAware,
    adds("withOrganizationId", ({ overrideOrganizationId }: Given) => {
      const { organizationId } = useRouteParams();
      // An id given by the caller wins over the one in the route, which serves only when the
      // caller's is null or undefined.
      return { organizationId: overrideOrganizationId ?? organizationId };
    }),
    anewFor("organizationId"),
    withOrganization({ profilePropName: "organizationProfile", shouldBlock: false, warnNoId: false })(),
  );
}

/** Brings a control the organisation of the page. */
export const organizationAware = bringOrganization();
