import { Problem, Waiting } from "imports/ui/first-screens/message";
import { useSession } from "imports/ui/first-screens/use-session";
import { useEffect, useRef, useState } from "korvessa-vendor/react";

/** Signs out whoever comes here. */
export default function SignOut() {
  const { signOut } = useSession();
  const [hasFailed, setHasFailed] = useState(false);
  const isLeaving = useRef(false);
  useEffect(() => {
    if (hasFailed || isLeaving.current) return;
    isLeaving.current = true;
    signOut().catch(() => {
      isLeaving.current = false;
      setHasFailed(true);
    });
  }, [hasFailed, signOut]);
  if (!hasFailed) return <Waiting>Signing out …</Waiting>;
  return (
    <Problem>
      <p>You are still signed in: the server has not answered.</p>
      <button type="button" onClick={() => setHasFailed(false)}>
        Try again
      </button>
    </Problem>
  );
}
