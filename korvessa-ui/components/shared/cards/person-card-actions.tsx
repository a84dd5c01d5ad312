import { PopoverWithFocusTrap } from "korvessa-ui/components/meetings/popover-with-focus-trap";
import type { Member } from "korvessa-ui/components/shared/controls/permissions";
import { Icon } from "korvessa-ui/components/shared/icon";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { ModalOverlayMenu } from "korvessa-ui/components/shared/modal-overlay-menu";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import type { AppDispatch } from "korvessa-ui/store-state";
import { Suspense } from "korvessa-vendor/react";
import type { ComponentType, MouseEvent } from "korvessa-vendor/react";

/** An entry's code comes when its menu is first opened; the others do not wait for it. */
function entry<Props extends object>(load: () => Promise<{ default: ComponentType<Props> }>) {
  const Part = lazyPart<ComponentType<Props>>(load);
  return (props: Props) => (
    <Suspense>
      <Part {...props} />
    </Suspense>
  );
}

const ViewProfile = entry(() => import("korvessa-ui/components/shared/cards/buttons/view-profile"));
const WantToMeet = entry(() => import("korvessa-ui/components/shared/cards/buttons/want-to-meet"));
const SendMessage = entry(() => import("korvessa-ui/components/shared/cards/buttons/send-message"));
const ScheduleMeeting = entry(() => import("korvessa-ui/components/shared/cards/buttons/schedule-meeting"));

const TRIGGER = "button m-outline m-icon-only";

type Props = Readonly<{
  /** Whether the menu is open. The card keeps that. */
  visible: boolean;
  setVisible: (isVisible: boolean) => void;
  appRouter: AppRouter;
  /** Whom the card shows: the person's id and profile, and the name as it is written. */
  cardPersonId: string;
  item: RecordIn<"people-profiles">;
  formattedFullNameWithCredentials: string;
  community: Community;
  /** Who looks at the card. */
  personId: string | null | undefined;
  profile: Member | null | undefined;
  dispatch: AppDispatch;
  isConnected: boolean;
  /** Opens the list's form for a message. */
  setCurrentRecipient?: ((personId: string) => void) | undefined;
  isMobile: boolean;
}>;

/** The card is a link around the menu: no click in the menu may follow it. */
function keepFromCard(event: MouseEvent): void {
  event.preventDefault();
  event.stopPropagation();
  event.nativeEvent.stopImmediatePropagation();
}

/** What can be done with the person whom a card shows. The entries, and what they subscribe to, exist only while it is open. */
export function PersonCardActions({
  visible,
  setVisible,
  appRouter,
  cardPersonId: recipientId,
  item,
  community,
  profile,
  setCurrentRecipient,
  isMobile,
  ...viewer
}: Props) {
  const shown = { Wrapper: "li", className: isMobile ? "modalOverlayMenu_item" : undefined } as const;
  const about = { community, appRouter, profile, recipient: item, recipientId };
  const entries = visible
    ? [
        <ViewProfile key="profile" {...shown} appRouter={appRouter} recipientId={recipientId} />,
        <WantToMeet key="wish" {...shown} {...about} {...viewer} setVisible={setVisible} />,
        <SendMessage key="message" {...shown} {...about} {...{ setVisible, setCurrentRecipient }} />,
        <ScheduleMeeting key="meeting" {...shown} {...about} />,
      ]
    : [];
  return (
    <div className="flexcard_actions" onClick={keepFromCard}>
      {isMobile ? (
        <ModalOverlayMenu triggerClassName={TRIGGER} showWithoutChildren onShow={setVisible} List="ul">
          {entries}
        </ModalOverlayMenu>
      ) : (
        <PopoverWithFocusTrap
          open={visible}
          onVisibilityChange={setVisible}
          placement="bottom"
          content={<ul className="popover-actions_list">{entries}</ul>}
        >
          <button
            type="button"
            className={TRIGGER}
            aria-label="More options"
            aria-haspopup
            aria-expanded={visible}
          >
            <Icon name="far fa-ellipsis-h" />
          </button>
        </PopoverWithFocusTrap>
      )}
    </div>
  );
}
