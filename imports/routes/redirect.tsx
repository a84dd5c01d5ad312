import { getCollection } from "korvessa-platform/collection/registry";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { PageProps } from "korvessa-ui/router/routes";
import { _console } from "korvessa-utilities/common/console";
import { openInCommunity } from "korvessa-utilities/common/native";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { call } from "korvessa-utilities/lib/ddp/call";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { useEffect } from "korvessa-vendor/react";

const ask = (method: string, terms: object): Promise<unknown> =>
  new Promise((resolve, reject) => {
    call(method, terms, (error, result) => (error === undefined ? resolve(result) : reject(error)));
  });

/** Makes the member one of the other community too, and takes him there signed in. */
async function lead(communityId: string | null, destinationRoute: string | undefined): Promise<void> {
  const community = nonreactive(() => getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId));
  if (!community) throw new Error("There is no such community");
  const profileId = await ask("users.checkOrCreateProfile", { communityId });
  const dest = destinationRoute ?? `/${APP_PATHS.ACCOUNT_SETTINGS}`;
  const url = String(await ask("users.getAuthenticatedUrl", { communityId, dest }));
  _console.log("Created profile and redirecting.", { profileId });
  const { pathname, search } = new URL(url, community.appHost());
  openInCommunity(community, `${pathname}${search}`);
}

type Props = PageProps & Readonly<{ appRouter: AppRouter }>;

function RedirectPage({ routeParams: { communityId, destinationRoute }, appRouter }: Props) {
  /** Null when there is no such community; nothing until the server has said so. */
  const id = useTracker(() => {
    if (!communityId || !subscribe("communities/communities#byId", { communityId }).ready()) return undefined;
    return getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)?._id ?? null;
  }, [communityId]);
  useEffect(() => {
    if (id === undefined) return;
    lead(id, destinationRoute).catch((error: unknown) => {
      _console.error("Error on checkOrCreateProfile profile:", error);
      appRouter.goBack();
    });
  }, [id, destinationRoute, appRouter]);
  return id === undefined ? null : <p>Loading...</p>;
}

/** A link that leads from one community into another. */
export const Redirect = withAppRouter()(RedirectPage);
