/*
 * Draws the top of the call popup: a title that says how the call stands and a control to put the
 * popup aside. It holds no state of its own; the control calls the setter that fits. While the
 * call rings it minimizes the popup, and afterwards it clears the last responder or the busy
 * organisation.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { MouseEvent } from "korvessa-vendor/react";

type Props = Readonly<{
  /** The reader is rung, and does not call. */
  isResponder: boolean;
  setIsMinimized: (isMinimized: boolean) => void;
  /** The organisation whose staff is busy. */
  rescheduleOrgId?: string | null | undefined;
  /**
   * Takes only null: the header can clear the organisation but not name another.
   */
  setRescheduleOrgId: (organizationId: null) => void;
  organizationProfile?: RecordIn<"organizations-profiles"> | undefined;
  shouldShowSendMessage: boolean;
  setLastResponder: (personId: null) => void;
}>;

type TitleProps = Pick<
  Props,
  "isResponder" | "rescheduleOrgId" | "organizationProfile" | "shouldShowSendMessage"
>;

function Title({ isResponder, rescheduleOrgId, organizationProfile, shouldShowSendMessage }: TitleProps) {
  // Must stay above the returns, as hooks have to run in every render. If no profile is found, the
  // title falls through to "Calling".
  const busy = useTracker(
    () =>
      rescheduleOrgId
        ? getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES).findOne({ organizationId: rescheduleOrgId })
        : undefined,
    [rescheduleOrgId],
  );
  // Comes before the check for the responder, so somebody who was rung also reads "No answer" once
  // a message can be sent.
  if (shouldShowSendMessage) return "No answer";
  if (isResponder) return "Incoming call...";
  if (busy)
    return (
      <>
        All <b>{busy.getFullName()}</b> representatives are busy
      </>
    );
  return (
    <>
      Calling <b>{organizationProfile?.getFullName()}</b>...
    </>
  );
}

/** Says how a call stands. Who calls can put it aside. */
export function TalkNowPopupHeader(props: Props) {
  const { isResponder, rescheduleOrgId, shouldShowSendMessage } = props;
  const { setIsMinimized, setRescheduleOrgId, setLastResponder } = props;
  const isOver = Boolean(rescheduleOrgId) || shouldShowSendMessage;
  const leave = (event: MouseEvent): void => {
    event.preventDefault();
    // The same order as in the title: with both values set, the title reads "No answer" and the
    // click clears the last responder first.
    if (shouldShowSendMessage) setLastResponder(null);
    else if (rescheduleOrgId) setRescheduleOrgId(null);
    else setIsMinimized(true);
  };
  return (
    <header className="talkNowPopup_header">
      <div className="talkNowPopup_title" role="status">
        <Title {...props} />
      </div>
      {(!isResponder || shouldShowSendMessage) && (
        <AppLink
          to="#"
          className="talkNowPopup_minimize"
          aria-label={isOver ? "Close" : "Minimize"}
          onClick={leave}
        >
          <Icon name={isOver ? "fal fa-times" : "fal fa-minus-square"} />
        </AppLink>
      )}
    </header>
  );
}
