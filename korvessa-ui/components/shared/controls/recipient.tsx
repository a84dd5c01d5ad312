/*
 * Builds the two composers that controls use to learn about their surroundings. The first gathers
 * the viewer, the community, the router, the connection and the dispatcher; the second starts from
 * the first and adds the recipient, so a control wrapped in recipientAware needs no viewerAware
 * besides. The recipient's id is settled from the given props or the route, and the profile is
 * then looked up by that id.
 */
import {
  attendeeControlsDataTransform,
  attendeeControlsPreviewComposer,
} from "korvessa-ui/components/shared/controls/helpers";
import { anewFor } from "korvessa-ui/composers/anew-for";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { withDataByContext } from "korvessa-ui/composers/with-data-by-context";
import { withIsConnected } from "korvessa-ui/composers/with-is-connected";
import type { RecordIn, RouteProps } from "korvessa-ui/containers/helpers/container";
import byRecipientId from "korvessa-ui/containers/helpers/people/profiles/by-recipient-id";
import type { Community } from "korvessa-ui/contexts/community";
import { useRouteParams } from "korvessa-ui/hooks/use-route-params";
import type { AppDispatch } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";

/** Who looks at the page, and where. */
export type ViewerData = Readonly<{
  community: Community;
  communityId: string | null | undefined;
  personId: string | null | undefined;
  profile?: CurrentProfile | undefined;
  appRouter: AppRouter;
  isConnected: boolean;
  dispatch: AppDispatch;
}>;

/**
 * Callers see this signature, while the implementation below answers unknown. The compiler
 * therefore does not check that the composed parts really bring every field of ViewerData, and
 * whoever changes the list has to keep the type in step by hand.
 */
function bringViewer(): Composer<ViewerData>;
function bringViewer(): unknown {
  return compose(
    communityAware({ callerName: "controls" }),
    currentPersonAware(),
    withAppRouter(),
    withIsConnected({ callerName: "controls" }),
  );
}

/** Brings a control who looks at the page. */
export const viewerAware = bringViewer();

type Given = RouteProps & Readonly<{ recipientId?: string | null | undefined }>;

type RecipientData = ViewerData &
  Readonly<{ recipientId?: string | null | undefined; recipient?: RecordIn<"people-profiles"> | undefined }>;

function bringRecipient(): Composer<RecipientData, Given>;
function bringRecipient(): unknown {
  return compose(
    viewerAware,
    withDataByContext(
      attendeeControlsPreviewComposer,
      adds("attendeeControls", (props: Given) => {
        // Being a hook, this runs on every render, even when the props already hold route
        // parameters and its answer goes unused.
        const present = useRouteParams();
        // Parameters handed in as props win over those of the current route.
        return attendeeControlsDataTransform({ ...props, routeParams: props.routeParams ?? present });
      }),
    ),
    anewFor("recipientId"),
    byRecipientId(),
  );
}

/** Brings a control whom it is about: who is given, else the person of the page. */
export const recipientAware = bringRecipient();
