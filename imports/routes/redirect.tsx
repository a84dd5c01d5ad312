import { LOGIN_REQUIRED_ERROR } from "korvessa-api/utils/methods/login-required";
import { getCollection } from "korvessa-platform/collection/registry";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { PageProps } from "korvessa-ui/router/routes";
import { _console } from "korvessa-utilities/common/console";
import { openInCommunity } from "korvessa-utilities/common/native";
import { textOf } from "korvessa-utilities/common/operation";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { call } from "korvessa-utilities/lib/ddp/call";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { useEffect, useState } from "korvessa-vendor/react";

const ask = (method: string, terms: object): Promise<unknown> =>
  new Promise((resolve, reject) => {
    call(method, terms, (error, result) => (error === undefined ? resolve(result) : reject(error)));
  });

/**
 * Makes the member one of the other community too. Answers the address that signs them in there, or only that of the page
 * when they have signed in for this event alone.
 */
async function join(communityId: string, dest: string): Promise<unknown> {
  try {
    const profileId = await ask("users.checkOrCreateProfile", { communityId });
    _console.log("Created profile and redirecting.", { profileId });
    return await ask("users.getAuthenticatedUrl", { communityId, dest });
  } catch (error) {
    if (textOf(error, "error") === LOGIN_REQUIRED_ERROR) return dest;
    throw error;
  }
}

async function lead(communityId: string | null, destinationRoute: string | undefined): Promise<void> {
  const community = nonreactive(() => getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId));
  if (!community) throw new Error("There is no such community");
  const address = await join(community._id, destinationRoute ?? `/${APP_PATHS.ACCOUNT_SETTINGS}`);
  const { pathname, search } = new URL(String(address), community.appHost());
  openInCommunity(community, `${pathname}${search}`);
}

/** Whoever has followed a link from elsewhere has no page to which they could go back. */
const leave = ({ history, goBack, replace }: AppRouter): unknown =>
  history.length > 0 ? goBack() : replace(APP_PATHS.HOME);

type Props = PageProps & Readonly<{ appRouter: AppRouter }>;

function RedirectPage({ routeParams: { communityId, destinationRoute }, appRouter }: Props) {
  const [isRefused, setIsRefused] = useState(false);
  /** Null when there is no such community; nothing until the server has said so. */
  const id = useTracker(() => {
    if (!communityId || isRefused) return null;
    const refusal = { options: { onError: () => setIsRefused(true) } };
    if (!subscribe("communities/communities#byId", { communityId }, refusal).ready()) return undefined;
    return getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)?._id ?? null;
  }, [communityId, isRefused]);
  useEffect(() => {
    if (id === undefined) return;
    lead(id, destinationRoute).catch((error: unknown) => {
      _console.error("Error on checkOrCreateProfile profile:", error);
      leave(appRouter);
    });
  }, [id, destinationRoute, appRouter]);
  return id === undefined ? null : <p>Loading...</p>;
}

/** A link that leads from one community into another. */
export const Redirect = withAppRouter()(RedirectPage);
