/*
 * Shows a button that asks for a sign-in link or, once `generatedUrl` is there, the link itself
 * with icons to open, copy and email it. Making and mailing the link are left to the parent's
 * callbacks, and a new link comes back through the props. Copying is done here, through the
 * browser's clipboard, with a notice about how it went.
 */
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import { Icon } from "korvessa-ui/components/shared/icon";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { showDone, showFailed } from "korvessa-ui/notifications/notices";
import { Suspense } from "korvessa-vendor/react";
import type { ReactElement } from "korvessa-vendor/react";

/**
 * Loaded on demand, so whatever renders it needs a `Suspense` around it; `Titled` provides that.
 */
const Tooltip = lazyPart(() => import("korvessa-ui/components/shared/kit/tooltip"));

type MagicSigninUrlProps = Readonly<{
  generatedUrl?: string | null | undefined;
  generateLoginUrl?: ((forAdmin: boolean | undefined) => void) | undefined;
  sendLoginUrlByEmail?: ((forAdmin: boolean | undefined) => void) | undefined;
  forAdmin?: boolean | undefined;
  showNewTabLink?: boolean | undefined;
}>;

/**
 * The fallback is the control itself, so it can be seen and used while the tooltip's code is still
 * loading. Only the hint is missing until then.
 */
const Titled = ({ title, children }: Readonly<{ title: string; children: ReactElement }>) => (
  <Suspense fallback={children}>
    <Tooltip title={title}>{children}</Tooltip>
  </Suspense>
);

/**
 * Handles its own failures, so the click handler need not wait for it. The browser may refuse the
 * write, and outside a secure context `navigator.clipboard` is undefined; both end in the same
 * notice. Success is announced only after the write has finished.
 */
async function copy(text: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text);
    showDone("Link copied to clipboard");
  } catch {
    showFailed("The browser does not let the link be copied. Please select it and copy it by hand.");
  }
}

/** A link that signs somebody in: makes it, copies it, sends it. */
function MagicSigninUrl({
  generatedUrl,
  generateLoginUrl,
  sendLoginUrlByEmail,
  forAdmin,
  showNewTabLink = false,
}: MagicSigninUrlProps) {
  // Null, undefined and an empty link all lead to the button. Without `generateLoginUrl` a click
  // on it does nothing.
  if (!generatedUrl)
    return (
      <div className="file-picker">
        <button
          type="button"
          className="button button--orange button--large"
          data-cy="person-magic-sign-in-generate-button"
          onClick={() => generateLoginUrl?.(forAdmin)}
        >
          Generate
        </button>
      </div>
    );
  // Focusing the field selects the whole link, which helps when `copy` fails and the notice asks
  // for copying by hand. The copy and email anchors have no `href`; `BUTTON_ROLE` is spread first
  // on them, so the attributes written after it win over any of the same name.
  return (
    <div className="actionable-input" data-cy="actionable-input">
      <input
        type="text"
        className="actionable-input_field"
        aria-label="Sign-in link"
        value={generatedUrl}
        readOnly
        onFocus={({ currentTarget }) => currentTarget.select()}
      />
      {showNewTabLink && (
        <Titled title="Open in New Tab">
          <a
            className="actionable-input_action"
            aria-label="Open in New Tab"
            href={generatedUrl}
            target="_blank"
            rel="noopener noreferrer"
          >
            <Icon name="actionable-input_icon fal fa-external-link-square" />
          </a>
        </Titled>
      )}
      <Titled title="Copy link to clipboard">
        <a
          {...BUTTON_ROLE}
          className="actionable-input_action m-test"
          aria-label="Copy link to clipboard"
          onClick={() => void copy(generatedUrl)}
        >
          <Icon name="actionable-input_icon fal fa-copy" />
        </a>
      </Titled>
      <Titled title="Email link">
        <a
          {...BUTTON_ROLE}
          className="actionable-input_action"
          aria-label="Email link"
          onClick={() => sendLoginUrlByEmail?.(forAdmin)}
        >
          <Icon name="actionable-input_icon fal fa-envelope" />
        </a>
      </Titled>
    </div>
  );
}

export default MagicSigninUrl;
