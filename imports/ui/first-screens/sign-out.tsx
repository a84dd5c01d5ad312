import { Problem, Waiting } from "imports/ui/first-screens/message";
import { useSession } from "imports/ui/first-screens/use-session";
import { useEffect, useState } from "korvessa-vendor/react";

/** Signs out whoever comes here. */
export default function SignOut() {
  const { signOut } = useSession();
  const [hasFailed, setHasFailed] = useState(false);
  const leave = (): void => {
    setHasFailed(false);
    signOut().catch(() => setHasFailed(true));
  };
  useEffect(leave, []);
  if (!hasFailed) return <Waiting>Signing out …</Waiting>;
  return (
    <Problem>
      <p>You are still signed in: the server has not answered.</p>
      <button type="button" onClick={leave}>
        Try again
      </button>
    </Problem>
  );
}
