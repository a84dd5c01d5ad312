/*
 * Signs the visitor out as soon as the page is shown, and offers another try if that fails. The
 * effect sends the request, and the button only resets the failure, which makes the effect run
 * again.
 */
import { Problem, Waiting } from "imports/ui/first-screens/message";
import { useSession } from "imports/ui/first-screens/use-session";
import { useEffect, useRef, useState } from "korvessa-vendor/react";

/** Signs out whoever comes here. */
export default function SignOut() {
  const { signOut } = useSession();
  const [hasFailed, setHasFailed] = useState(false);
  // Keeps a second run of the effect, for instance after signOut has changed, from sending another
  // request. A ref does this without a new render.
  const isLeavingRef = useRef(false);
  useEffect(() => {
    if (hasFailed || isLeavingRef.current) return;
    isLeavingRef.current = true;
    signOut().catch(() => {
      // Has to be released before the retry, or the effect would stop at its first line. After
      // success it stays set.
      isLeavingRef.current = false;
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
