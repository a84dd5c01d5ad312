import { AppLink, type AppLinkProps } from "korvessa-ui/components/shared/app-link";
import { returnTo } from "korvessa-ui/composers/return-to-aware/actions";
import { presentAddress } from "korvessa-ui/composers/return-to-aware/present-address";
import type { AppDispatch } from "korvessa-ui/store-state";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { useDispatch } from "korvessa-vendor/react-redux";

/** Leads to where members sign in, who then come back to the page with the link. */
export function SignInLink(props: Omit<AppLinkProps, "to" | "onClick">) {
  const dispatch: AppDispatch = useDispatch();
  return (
    <AppLink {...props} to={getUrl("LOGIN")} onClick={() => void dispatch(returnTo(presentAddress()))} />
  );
}
