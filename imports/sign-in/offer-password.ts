import { onLogin } from "korvessa-platform/accounts/client";
import { isConfirmed } from "korvessa-ui/notifications/confirm";
import { showDone, showFailed } from "korvessa-ui/notifications/notices";
import { whyFailed } from "korvessa-ui/util/why-failed";
import { call } from "korvessa-utilities/lib/ddp/call";

const QUESTION = {
  title: "Choose a new password?",
  text: "Somebody has signed up with your e-mail address. If it was you, sign in here once with your password: that ends the question. If it was not, or you no longer know the password, choose a new one: it signs out everybody else.",
  okText: "Choose a password",
  cancelText: "Not now",
};

const ASKED = "korvessa.password-offered";

/** The addresses about which this browser has been asked. One without storage is asked each time. */
function addressesAsked(): readonly string[] {
  try {
    return (localStorage.getItem(ASKED) ?? "").split(" ").filter(Boolean);
  } catch {
    return [];
  }
}

function noteAsked(email: string): void {
  try {
    localStorage.setItem(ASKED, [...addressesAsked(), email].join(" "));
  } catch {
    // It is asked again.
  }
}

async function offer(email: string): Promise<void> {
  if (addressesAsked().includes(email)) return;
  const wantsOne = await isConfirmed(QUESTION);
  noteAsked(email);
  if (!wantsOne) return;
  // People pass on the mail by which somebody has come here: it does not set a password itself.
  call("communication/sendPasswordReset", { email }, (error) => {
    if (error === undefined)
      showDone(`We have sent a link to ${email}. Please choose your password with it.`);
    else showFailed(whyFailed(error));
  });
}

/** Has whoever comes by a mail take the account from a stranger who had signed up with their address, if they want to. */
export function offerNewPasswords(): void {
  onLogin(({ doubtedAt }) => {
    if (doubtedAt !== undefined) void offer(doubtedAt);
  });
}
