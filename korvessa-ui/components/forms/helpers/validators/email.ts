import { isAvailable } from "korvessa-ui/components/forms/helpers/validators/is-available";
import { isOnline } from "korvessa-utilities/lib/offline/offline";

type Values = Readonly<{
  user?: Readonly<{
    _id?: string | undefined;
    emails?: readonly Readonly<{ address?: string | null | undefined }>[] | undefined;
    /** The address that the user has now. */
    currentEmail?: string | undefined;
  }>;
}>;

/** Nobody else has the e-mail address. Without a connection it is left to the server to say so later. */
async function email({ user }: Values): Promise<void> {
  const address = user?.emails?.[0]?.address;
  if (!address || address === user?.currentEmail || !isOnline({ callerName: "asyncValidateEmail" })) return;
  await isAvailable(
    "users/users#isEmailAvailable",
    { userId: user?._id, address },
    { user: { emails: [{ address: "Email address is already in use." }] } },
  );
}

export default email;
