import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { Call } from "korvessa-ui/components/talk-now/hooks";
import LeadTab from "korvessa-ui/components/talk-now/lead-tab";
import { TalkNowMeetingNoteTab } from "korvessa-ui/components/talk-now/note-tab";
import type { ActionButton as ActionButtonOfCall } from "korvessa-ui/components/talk-now/popup-action";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { StoreState } from "korvessa-ui/store-state";
import { getSystemPageRoute, TYPES } from "korvessa-utilities/constants/system-pages";
import { TALK_NOW_RESPONSES } from "korvessa-utilities/constants/talk-now";
import { useId, useState } from "korvessa-vendor/react";
import { useSelector } from "korvessa-vendor/react-redux";

type Tab = "lead" | "note";

const LABELS: Readonly<Record<Tab, string>> = { lead: "Lead", note: "My notes" };

type Props = Readonly<{
  call: Call;
  communityId: string;
  isResponder: boolean;
  otherSide?: RecordIn<"people-profiles"> | undefined;
  styleName: StyleName;
  ActionButton: ActionButtonOfCall;
  minimize: () => void;
}>;

/** Stays beside the meeting of a call: the way there, the notes on it, and its end. */
export function RunningCall({
  call,
  communityId,
  isResponder,
  otherSide,
  styleName,
  ActionButton,
  minimize,
}: Props) {
  const { meetingId } = call;
  const tabs: readonly Tab[] = isResponder ? ["lead", "note"] : ["note"];
  const [chosen, setChosen] = useState<Tab>();
  const tab = chosen ?? tabs[0];
  const id = useId();
  const here = useSelector(({ routing }: StoreState) => routing.locationBeforeTransitions?.pathname);
  const page = getSystemPageRoute(communityId, TYPES.MEETINGS_VIRTUAL_PRIVATE_DETAILS, { meetingId });
  return (
    <aside className="talkNowPopup" aria-label="Talk Now">
      <header className="talkNowPopup_header">
        <div className="talkNowPopup_title" role="status">
          In a call with <b>{otherSide?.getFullName() ?? "somebody"}</b>
        </div>
        <button type="button" className="talkNowPopup_minimize" aria-label="Minimize" onClick={minimize}>
          <Icon name="fal fa-minus-square" />
        </button>
      </header>
      <div className="talkNow_actions">
        {page && meetingId && page !== here && (
          <AppLink to={page} className="button talkNow_action-button m-small">
            Go to the meeting
          </AppLink>
        )}
        <ActionButton className="m-outline m-small" text="Hang Up" action={TALK_NOW_RESPONSES.HANGUP} />
      </div>
      {tabs.length > 1 && (
        <div className="talkNowPopup_tabs" role="tablist">
          {tabs.map((each) => (
            <button
              key={each}
              type="button"
              role="tab"
              aria-selected={each === tab}
              aria-controls={id}
              onClick={() => setChosen(each)}
            >
              {LABELS[each]}
            </button>
          ))}
        </div>
      )}
      <div id={id}>
        {tab === "lead" && <LeadTab styleName={styleName} talkNowMeeting={call} />}
        {tab === "note" && meetingId && (
          <TalkNowMeetingNoteTab styleName={styleName} meeting={{ _id: meetingId }} />
        )}
      </div>
    </aside>
  );
}
