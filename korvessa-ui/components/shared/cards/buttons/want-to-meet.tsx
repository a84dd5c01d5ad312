/*
 * Draws a toggle for the want-to-meet list. A search for the viewer's existing request to this
 * recipient decides both the text and what a click does: with a request found it is removed by its
 * id, otherwise a new one is created. Nothing is drawn without a `personId` or where
 * `mayWantToMeet` refuses.
 */
import { callCreateWantToMeetMethod, callRemoveWantToMeetMethod } from "korvessa-ui/actions/want-to-meet";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { CardButtonProps } from "korvessa-ui/components/shared/cards/buttons/button";
import { useWantToMeetSearch } from "korvessa-ui/components/shared/controls/helpers";
import { mayWantToMeet } from "korvessa-ui/components/shared/controls/permissions";
import type { Member, Recipient } from "korvessa-ui/components/shared/controls/permissions";
import type { Community } from "korvessa-ui/contexts/community";
import { isSecondTap } from "korvessa-ui/util/second-tap";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { AppDispatch } from "korvessa-ui/store-state";
import { WANT_TO_MEET_TYPE } from "korvessa-utilities/constants/want-to-meet";
import { Fragment } from "korvessa-vendor/react";
import type { MouseEvent } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";

type Props = CardButtonProps &
  Readonly<{
    community: Community;
    /** Who looks at the card. */
    personId: string | null | undefined;
    profile: Member | null | undefined;
    /** Whom the card shows. */
    recipient: Recipient | null | undefined;
    recipientId: string;
    /**
     * Goes into a new request only. The permission check reads `isOrganization` instead, and
     * neither is derived from the other, so a caller has to set both to match.
     */
    recipientType?: keyof typeof WANT_TO_MEET_TYPE;
    isOrganization?: boolean;
    isConnected: boolean;
    dispatch: AppDispatch;
    /** Closes the menu in which the button stands. */
    setVisible?: ((isVisible: boolean) => void) | undefined;
    formattedFullNameWithCredentials: string;
  }>;

/** Puts somebody on the member's list of whom they want to meet, or takes them off it. */
export function WantToMeetButton({
  Wrapper = Fragment,
  community,
  personId,
  profile,
  recipient,
  recipientId,
  recipientType = WANT_TO_MEET_TYPE.PERSON,
  isOrganization = false,
  isConnected,
  dispatch,
  setVisible,
  formattedFullNameWithCredentials: requesteeFullName,
  onClick,
  children,
  className,
}: Props) {
  const { _id: communityId } = community;
  // Runs before `personId` is checked, since hooks may not follow an early return; the search
  // therefore has to accept a missing id.
  const [request] = useWantToMeetSearch({ personId, recipientId, communityId });
  const isAllowed = useTracker(() =>
    mayWantToMeet(community, communityId, profile, recipient, isOrganization),
  );
  // From here on `personId` is a non-empty string, as `requesterId` needs.
  if (!personId || !isAllowed) return null;

  const turn = (event: MouseEvent): void => {
    event.preventDefault();
    event.stopPropagation();
    // The second click of a double click could find the request that the first one made and remove
    // it again. The test comes after the two calls above, so that an ignored click does not reach
    // a link around the button either.
    if (isSecondTap(event)) return;
    onClick?.(event);
    setVisible?.(false);
    const common = { isConnected, dispatch, requesteeFullName };
    if (request) return callRemoveWantToMeetMethod({ ...common, _id: request._id });
    callCreateWantToMeetMethod({
      ...common,
      type: recipientType,
      requesterId: personId,
      requesteeId: recipientId,
      communityId,
    });
  };
  // Names what the next click will do, not the present state. `children` replaces it in both
  // cases.
  const text = request ? (
    <FormattedMessage id="remove.from.want.to.meet.list" defaultMessage="Remove from want to meet list" />
  ) : (
    <FormattedMessage id="add.to.want.to.meet" defaultMessage="Add to want to meet" />
  );
  return (
    <Wrapper>
      <AppLink className={className} onClick={turn}>
        {children ?? text}
      </AppLink>
    </Wrapper>
  );
}

export default WantToMeetButton;
