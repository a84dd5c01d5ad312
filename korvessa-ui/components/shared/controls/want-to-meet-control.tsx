/*
 * Shows the want-to-meet button for either a person or an organisation. The exported control picks
 * one of two wrapped components by type, because each gets its recipient from a different source.
 * Both work out a display name and hand everything to one shared view, which settles the class
 * names and draws the button.
 */
import { WantToMeetButton } from "korvessa-ui/components/shared/cards/buttons/want-to-meet";
import type { ControlLooks } from "korvessa-ui/components/shared/controls/control-link";
import type { Recipient } from "korvessa-ui/components/shared/controls/permissions";
import { recipientAware, viewerAware } from "korvessa-ui/components/shared/controls/recipient";
import type { ViewerData } from "korvessa-ui/components/shared/controls/recipient";
import { withOrganization } from "korvessa-ui/containers/helpers/organizations";
import { compose } from "korvessa-ui/util/compose/composer";
import { formatFullNameWithCredentials } from "korvessa-utilities/common/people";
import { WANT_TO_MEET_TYPE } from "korvessa-utilities/constants/want-to-meet";
import type { ComponentProps } from "korvessa-vendor/react";

export { mayWantToMeet as isAllowed } from "korvessa-ui/components/shared/controls/permissions";

type Shown = ViewerData &
  ControlLooks &
  Readonly<{ recipientId?: string | null | undefined; recipient?: Recipient | undefined }>;

/**
 * Passes the button a chosen set of props instead of spreading the rest, so a new prop reaches the
 * button only when it is added here too.
 */
function View({
  type,
  name,
  recipientId,
  styleName,
  className,
  buttonStyleName = "button",
  buttonClassName,
  excludeButtonStyles = false,
  ...rest
}: Shown & Readonly<{ type: keyof typeof WANT_TO_MEET_TYPE; name: string }>) {
  // While the id is unknown nothing is drawn, which covers an organisation that has not arrived
  // yet.
  if (!recipientId) return null;
  // Leaving out the button styles drops both buttonStyleName and buttonClassName; the caller's
  // className is kept either way.
  const part = excludeButtonStyles
    ? styleName(null, className)
    : styleName(buttonStyleName, buttonClassName, className);
  return (
    <WantToMeetButton
      community={rest.community}
      personId={rest.personId}
      profile={rest.profile}
      recipient={rest.recipient}
      isConnected={rest.isConnected}
      dispatch={rest.dispatch}
      className={part.className}
      recipientId={recipientId}
      recipientType={type}
      isOrganization={type === WANT_TO_MEET_TYPE.ORGANIZATION}
      formattedFullNameWithCredentials={name}
    />
  );
}

type Person = ComponentProps<typeof ForPerson>;
type Organization = ComponentProps<typeof ForOrganization>;

const ForPerson = recipientAware(function ForPerson(props: Shown) {
  const { recipient } = props;
  // The recipient's type allows several shapes, so the check for personId narrows it before the
  // name is formatted. Until a person is there the name is empty.
  const name = recipient && "personId" in recipient ? formatFullNameWithCredentials(recipient) : "";
  return <View {...props} type={WANT_TO_MEET_TYPE.PERSON} name={name} />;
});

const ForOrganization = compose(
  viewerAware,
  withOrganization({ profilePropName: "recipient" })(),
)(function ForOrganization({
  organization,
  ...props
}: Shown & Readonly<{ organization?: Readonly<{ _id: string }> | undefined }>) {
  // The id set after the spread below replaces any recipientId among the props, so the
  // organisation that was found decides whom the button is about.
  const { recipient } = props;
  const name = recipient && "name" in recipient ? recipient.name : "";
  return (
    <View
      {...props}
      type={WANT_TO_MEET_TYPE.ORGANIZATION}
      name={name ?? ""}
      recipientId={organization?._id}
    />
  );
});

/**
 * The type may be left out only for a person, which is why the control treats everything but
 * ORGANIZATION as one.
 */
type Props =
  | (Person & Readonly<{ type?: typeof WANT_TO_MEET_TYPE.PERSON }>)
  | (Organization & Readonly<{ type: typeof WANT_TO_MEET_TYPE.ORGANIZATION }>);

/** Puts the person or organisation of the page on the member's list of whom they want to meet, or takes them off it. */
export const WantToMeetControl = (props: Props) =>
  props.type === WANT_TO_MEET_TYPE.ORGANIZATION ? <ForOrganization {...props} /> : <ForPerson {...props} />;
