import PermissionDenied from "korvessa-ui/components/shared/errors/permission-denied";
import { returnTo } from "korvessa-ui/composers/return-to-aware/actions";
import { presentAddress } from "korvessa-ui/composers/return-to-aware/present-address";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { replace } from "korvessa-ui/router/actions";
import { selectPathname } from "korvessa-ui/router/select-pathname";
import type { AppDispatch, StoreState } from "korvessa-ui/store-state";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import type { SystemPageType } from "korvessa-utilities/constants/system-pages";
import { useEffect, useState } from "korvessa-vendor/react";
import { useDispatch, useSelector } from "korvessa-vendor/react-redux";

/** For visitors alone: whoever has signed in has no business there. */
const ENTRANCES: ReadonlySet<SystemPageType | null | undefined> = new Set(["LOGIN", "SIGN_UP"]);

/** Whether a page is one that whoever signs in leaves. */
export const isEntrance = (systemPageType: SystemPageType | null | undefined): boolean =>
  ENTRANCES.has(systemPageType);

/** What somebody may read is known a moment after they have signed in. */
const MOMENT = 1500;

type Props = Readonly<{ systemPageType: SystemPageType | null | undefined; pathname: string }>;

const selectIsLoggedIn = ({ auth }: StoreState) => Boolean(auth.get("loggedIn"));
const selectReturnTo = (state: StoreState) => state.returnTo.get("returnTo");

/**
 * Stands for a page that its reader may not see: visitors sign in first and come back, members are told. Where the
 * event has something to say to visitors, they read it first.
 */
export function Refusal({ systemPageType, pathname }: Props) {
  const dispatch: AppDispatch = useDispatch();
  const isLoggedIn = useSelector(selectIsLoggedIn);
  const wanted = useSelector(selectReturnTo);
  const isAtEntrance = isEntrance(systemPageType);
  const [isSure, setIsSure] = useState(false);
  const hasMessage = Boolean(useCommunity()?.signInRequiredMessage);
  const isAddressed = hasMessage && !isLoggedIn && !isAtEntrance && systemPageType !== "LOGOUT";
  // The page stays for a moment when its reader is on their way elsewhere.
  const isHere = useSelector(selectPathname) === pathname;
  useEffect(() => {
    if (!isHere) return undefined;
    if (isAtEntrance) {
      if (isLoggedIn) dispatch(replace(wanted ?? "/"));
      // Where nobody can sign up, the page for it is closed to visitors too.
      else if (systemPageType === "SIGN_UP") dispatch(replace(getUrl("LOGIN")));
      return undefined;
    }
    if (!isLoggedIn) {
      // Whoever has just signed out is still there, and would be signed out again.
      if (systemPageType !== "LOGOUT") dispatch(returnTo(presentAddress()));
      if (!isAddressed) dispatch(replace(getUrl("LOGIN")));
      return undefined;
    }
    const timer = setTimeout(() => setIsSure(true), MOMENT);
    return () => clearTimeout(timer);
  }, [dispatch, isHere, isAtEntrance, isLoggedIn, isAddressed, pathname, systemPageType, wanted]);
  return isSure || isAddressed ? <PermissionDenied /> : null;
}
