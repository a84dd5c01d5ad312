import { forgetDrafts } from "imports/ui/first-screens/use-draft";
import { userId } from "korvessa-platform/accounts/current-user";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { appActions } from "korvessa-ui/actions/app-actions";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { push } from "korvessa-ui/router/actions";
import type { AppDispatch } from "korvessa-ui/store-state";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { useDispatch } from "korvessa-vendor/react-redux";

type Credentials = Readonly<{ email: string; password: string }>;

/** The drafts of the forms that are sent here. */
const DRAFTS = ["email", "first name", "last name"];

/** Signs people in, up and out in the event of the page. */
export function useSession() {
  const dispatch: AppDispatch = useDispatch();
  const community = useCommunity();
  const { _id: communityId = "", accountId = "" } = community ?? {};

  const create = async (values: Credentials, isSignUp: boolean): Promise<void> => {
    const action = appActions.getAction("session", "sessionCreate");
    await dispatch(action({ ...values, communityId, accountId, isSignUp }, {}));
    forgetDrafts(DRAFTS);
  };
  return {
    isSignUpEnabled: Boolean(community?.isSignUpEnabled),
    signIn: (values: Credentials) => create(values, false),
    signUp: async (values: Credentials) => {
      await create(values, true);
      // Who has an account from another event signs in with its password.
      if (nonreactive(userId) === null) dispatch(push(getUrl("LOGIN")));
    },
    signOut: () => dispatch(appActions.getAction("session", "sessionDelete")(community, {})),
  };
}
