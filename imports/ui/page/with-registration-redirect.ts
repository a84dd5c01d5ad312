import { getCollection } from "korvessa-platform/collection/registry";
import { defaultConnection } from "korvessa-platform/client/default";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { returnTo } from "korvessa-ui/composers/return-to-aware/actions";
import { presentAddress } from "korvessa-ui/composers/return-to-aware/present-address";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { push } from "korvessa-ui/router/actions";
import type { AppDispatch } from "korvessa-ui/store-state";
import { adds } from "korvessa-ui/util/compose/composer";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CONFIGS } from "korvessa-utilities/constants/system-pages";
import { isPreloaded } from "korvessa-utilities/lib/fast-methods/preloaded";
import { useEffect } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

type Needed = Readonly<{
  communityId: string | null | undefined;
  personId: string | null | undefined;
  location: Readonly<{ pathname: string }>;
  /** The same profile as it is drawn: its changes are reasons to look again. */
  profile?: Readonly<{ membership?: unknown }> | null | undefined;
}>;

/** Where somebody may be before they have registered. */
const OPEN = [
  CONFIGS.REGISTRATION.route,
  CONFIGS.ACCOUNT_SETTINGS.route,
  CONFIGS.RECOVER_PASSWORD.route,
  CONFIGS.LOGOUT.route,
];

/** From here nobody wants to come back. */
const PASSED: readonly string[] = [APP_PATHS.HOME, CONFIGS.LOGIN.route, CONFIGS.SIGN_UP.route];

type Membership = Readonly<{ isKorvessaAdmin?: boolean | undefined; firstRegisteredAt?: Date | undefined }>;

/** Whether a member is still to register; not so while nothing is known of them. */
export const mustRegister = (membership: Membership | null | undefined): boolean =>
  Boolean(membership && !membership.isKorvessaAdmin && !membership.firstRegisteredAt);

/** Takes members who have not registered yet to the registration, and lets them come back from there. */
export const withRegistrationRedirect = () =>
  adds("withRegistrationRedirect", ({ communityId, personId, location, profile }: Needed) => {
    const dispatch: AppDispatch = useDispatch();
    const { pathname } = location;
    const membership = profile?.membership;
    // Without a connection nobody can register.
    const isConnected = useTracker(() => defaultConnection().status().connected, []);
    useEffect(() => {
      if (!communityId || !personId || !isConnected) return;
      const stored = nonreactive(() =>
        getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ communityId, personId }),
      );
      // They may have registered since the device has kept it.
      if (!stored || isPreloaded(COLLECTIONS_NAMES.PEOPLE_PROFILES, stored._id)) return;
      if (!mustRegister(stored.membership) || OPEN.includes(pathname)) return;
      if (!PASSED.includes(pathname)) {
        logAppInitialization(
          `with registration redirect, redirecting to registration and will return to ${pathname}`,
        );
        dispatch(returnTo(presentAddress()));
      }
      logAppInitialization("with registration redirect, redirecting to registration");
      dispatch(push(CONFIGS.REGISTRATION.route));
    }, [communityId, personId, pathname, profile, membership, isConnected, dispatch]);
    return {};
  });
