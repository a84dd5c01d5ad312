/*
 * Draws a button that opens a dialog, and sends its optional message to the server as a lead
 * interaction of the request type. The button is left out when the viewer or the organisation is
 * unknown, when requests are not available, and for the organisation's own staff. Open state and
 * text live in the component, while the loading flag and the error come from useMethod and are
 * shown inside the dialog.
 */
import { ControlLink } from "korvessa-ui/components/shared/controls/control-link";
import type { ControlLooks } from "korvessa-ui/components/shared/controls/control-link";
import { organizationAware } from "korvessa-ui/components/shared/controls/organization";
import type { OrganizationData } from "korvessa-ui/components/shared/controls/organization";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { showDone } from "korvessa-ui/notifications/notices";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { whyFailed } from "korvessa-ui/util/why-failed";
import { isRequestInformationNotAvailable } from "korvessa-utilities/common/scanner";
import { LEAD_INTERACTIONS_TYPES } from "korvessa-utilities/constants/leads";
import { Suspense, useState } from "korvessa-vendor/react";
import type { MouseEvent } from "korvessa-vendor/react";

/**
 * Imported dynamically and drawn only while the dialog is open. The Suspense around it has no
 * fallback, so nothing stands in its place while it loads.
 */
const Modal = lazyPart(() => import("korvessa-ui/components/shared/kit/modal"));

type Props = ControlLooks &
  Pick<
    OrganizationData,
    "community" | "communityId" | "profile" | "personId" | "organizationId" | "organizationProfile"
  > &
  Readonly<{
    /** Called once the request has arrived. */
    onComplete?: (() => void) | undefined;
  }>;

/** Asks an organisation to get in touch, with a few words if the member likes. */
export const RequestInformationButton = organizationAware(function RequestInformationButton({
  community,
  communityId,
  profile,
  personId,
  organizationId,
  organizationProfile,
  onComplete,
  ...looks
}: Props) {
  // These hooks stand above the early returns because React needs the same hooks in the same order
  // at each render.
  const [isOpen, setIsOpen] = useState(false);
  const [message, setMessage] = useState("");
  const { call, isLoading, error, reset } = useMethod("leads#registerLeadInteraction");
  const member = memberProfile(profile);
  // A request needs both ids, so without either there is nothing to offer.
  if (!personId || !organizationId) return null;
  if (isRequestInformationNotAvailable({ community, organizationProfile, peopleProfile: member }))
    return null;
  if (member?.isOrganizationStaff(organizationId)) return null;

  // Used in the dialog's title and in the notice after sending, so both read well without a
  // profile.
  const name = organizationProfile?.name ?? "the organization";
  const open = (event: MouseEvent): void => {
    event.preventDefault();
    // Clears the error of an earlier try, which would otherwise greet the member on opening. The
    // text is left alone: canceling only closes the dialog, so a draft is still there next time.
    reset();
    setIsOpen(true);
  };
  // The steps after the call run only once it has succeeded. If it rejects, the dialog stays open,
  // the text is kept and onComplete is not called; the click handler swallows the rejection
  // because the dialog shows the error.
  const send = async (): Promise<void> => {
    const type = LEAD_INTERACTIONS_TYPES.REQUEST.value;
    const words = message.trim();
    // A message of nothing but spaces is trimmed away, and the field is then left out of the
    // request altogether. "  Hello " is sent as "Hello".
    await call({ communityId, organizationId, personId, type, ...(words && { message: words }) });
    setIsOpen(false);
    setMessage("");
    showDone(`${name} has received your request.`);
    onComplete?.();
  };
  return (
    <>
      <ControlLink {...looks} icon="far fa-address-card" onClick={open}>
        Request information
      </ControlLink>
      {isOpen && (
        <Suspense>
          <Modal
            open
            title={`Request information from ${name}`}
            okText="Send"
            confirmLoading={isLoading}
            // What has failed is told in the dialog, which stays open with the text.
            onOk={() => void send().catch(() => undefined)}
            onCancel={() => setIsOpen(false)}
          >
            <label className="field">
              <span className="label">Message (optional)</span>
              <textarea
                className="input"
                rows={4}
                maxLength={2000}
                value={message}
                onChange={(event) => setMessage(event.target.value)}
              />
            </label>
            {error !== null && error !== undefined && (
              <p role="alert" className="t-danger">
                {whyFailed(error, "Your request could not be sent. Please try again.")}
              </p>
            )}
          </Modal>
        </Suspense>
      )}
    </>
  );
});
