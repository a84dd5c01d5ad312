/*
 * Draws a link to the login page that, when clicked, first keeps the present address in the store.
 * Whatever signs the member in can read it there as returnTo.
 */
import { AppLink, type AppLinkProps } from "korvessa-ui/components/shared/app-link";
import { returnTo } from "korvessa-ui/composers/return-to-aware/actions";
import { addressToReturnTo } from "korvessa-ui/composers/return-to-aware/present-address";
import type { AppDispatch } from "korvessa-ui/store-state";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import type { MouseEvent } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

/** Leads to where members sign in, who then come back to the page with the link. */
export function SignInLink({ onClick, ...props }: Omit<AppLinkProps, "to">) {
  const dispatch: AppDispatch = useDispatch();
  const keepAddress = (event: MouseEvent): void => {
    onClick?.(event);
    // Worked out at the click, since the address may have changed after the link was drawn.
    // Without an address nothing is dispatched, so one kept earlier stays.
    const address = addressToReturnTo(undefined);
    if (address) dispatch(returnTo(address));
  };
  return <AppLink {...props} to={getUrl("LOGIN")} onClick={keepAddress} />;
}
