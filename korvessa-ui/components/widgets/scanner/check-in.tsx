/*
 * Shows the result of one scanned badge and lets the person at the door overrule a refusal. A
 * reason derived from the answer decides the icon, the text and whether the button to let somebody
 * in appears. That button repeats the scan with isForceCheckIn, and the badge goes away once the
 * phone has kept the request or the server has confirmed it.
 */
import { scanMethod } from "korvessa-api/api/scanner/methods/scan";
import type { Scanned } from "korvessa-api/api/scanner/methods/scan";
import { show, STASHED } from "korvessa-ui/actions/flashes";
import { tellOfArrival } from "korvessa-ui/actions/scanner";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { useIsHere } from "korvessa-ui/hooks/use-is-here";
import type { AppDispatch } from "korvessa-ui/store-state";
import { whyFailed } from "korvessa-ui/util/why-failed";
import { FLASH_SUCCESS, FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { call } from "korvessa-utilities/lib/ddp/call";
import { useDispatch } from "korvessa-vendor/react-redux";

export type CheckInAnswer = Extract<Scanned, { isCheckIn: true }>;

type Props = Readonly<{
  checkIn: CheckInAnswer;
  /**
   * Only null is passed from here, to take this badge off the screen.
   */
  setCheckIn: (checkIn: CheckInAnswer | null) => void;
  styleName: StyleName;
  communityIdToCheckIn?: string | undefined;
  meetingIdToCheckIn?: string | undefined;
  /** Reads the next badge. */
  onNext: () => void;
}>;

/** Why somebody was not let in by themselves: whoever has a seat is. */
function reasonOf(checkIn: CheckInAnswer): string | undefined {
  // An answer without this field is a completed check-in, so there is no reason to give.
  if (!("isMissingMembership" in checkIn)) return undefined;
  const { isMissingMembership, isMeetingOverCapacity } = checkIn;
  const agenda = isMissingMembership ? "This session is not on their agenda." : "They are on the wait list.";
  // With a membership but a full meeting this gives "They are on the wait list. All seats are
  // taken."
  return isMeetingOverCapacity ? `${agenda} All seats are taken.` : agenda;
}

/** Whom a scan has checked in, or why not: then whoever stands at the door decides. */
export function CheckIn({
  checkIn,
  setCheckIn,
  styleName,
  communityIdToCheckIn,
  meetingIdToCheckIn,
  onNext,
}: Props) {
  const dispatch = useDispatch<AppDispatch>();
  const isHere = useIsHere();
  const reason = reasonOf(checkIn);
  // Needs no isHere check, unlike close, because it runs directly on a press and not after a wait.
  const next = (): void => {
    setCheckIn(null);
    onNext();
  };
  const close = (): void => {
    // The next badge may be shown by now.
    if (isHere()) setCheckIn(null);
  };
  const letIn = (): void => {
    const terms = {
      decoded: checkIn.decoded,
      communityIdToCheckIn,
      meetingIdToCheckIn,
      isForceCheckIn: true,
    };
    // Without a connection the phone answers first, and the server once more later.
    let isTold = false;
    // Sets isTold first, so that the server's later answer or error brings no second message.
    const onKept = (): void => {
      isTold = true;
      dispatch(show(STASHED, FLASH_SUCCESS));
      close();
    };
    call(
      scanMethod,
      terms,
      (answer) => {
        if (isTold || !answer || !("isFastScan" in answer)) return;
        isTold = true;
        dispatch(tellOfArrival(answer.fastScanMessage));
        close();
      },
      (error: unknown) => {
        // After a failure isTold stays false and the badge stays open, so the button can be
        // pressed again.
        if (!isTold) dispatch(show(whyFailed(error), FLASH_WARNING));
      },
      { isAnotherLater: true, onKept },
    );
  };
  return (
    <div {...styleName("checkInModal")}>
      <div className="scanDetails" role="status">
        <div className="scanDetails_info">
          <p>
            <Icon name={reason ? "far fa-exclamation-circle" : "far fa-check-circle"} />
          </p>
          <p className="scanDetails_name">{checkIn.personFullName}</p>
          <p>{reason ?? "is checked in."}</p>
        </div>
        <div className="form-actions">
          {reason && (
            <button type="button" className="button" onClick={letIn}>
              Let in all the same
            </button>
          )}
          <button type="button" className="button m-secondary" onClick={next}>
            Next badge
          </button>
        </div>
      </div>
    </div>
  );
}
