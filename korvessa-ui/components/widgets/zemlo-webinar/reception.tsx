/*
 * Shows the waiting room of a webinar: its name and status, a countdown, the reader's next step
 * and the hosts. The step is found by ruling out what is lacking, first an account, then
 * registration, an open meeting and a prepared seat. It keeps no state of its own, so registering
 * and joining are reported through the callbacks and come back as changed props.
 */
import { PeopleList } from "korvessa-ui/components/people/people-list";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { SignInLink } from "korvessa-ui/components/signin/sign-in-link";
import { Countdown } from "korvessa-ui/components/widgets/meeting-details/timer";
import type { WayIn } from "korvessa-ui/components/widgets/zemlo-webinar/way-in";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { PEOPLE_GALLERY_PHOTO_SIZES } from "korvessa-utilities/constants/widgets";
import { FormattedMessage, useIntl } from "korvessa-vendor/react-intl";

type Meeting = RecordIn<"meetings">;

export type ReceptionProps = Readonly<{
  meeting: Meeting;
  membership: RecordIn<"meetings-memberships"> | undefined;
  personId: string | null | undefined;
  profiles: readonly RecordIn<"people-profiles">[];
  styleName: StyleName;
  /** The reader may take part, and has not said yet that they will. */
  canRegister: boolean;
  /**
   * Undefined while the seat is not ready, for which an open meeting shows a waiting notice
   * instead of a button.
   */
  wayIn: WayIn | undefined;
  /** They are there, in a window of the video service. */
  hasJoined: boolean;
  onRegister: () => void;
  onJoin: () => void;
}>;

const SignIn = ({ styleName }: Pick<ReceptionProps, "styleName">) => (
  <SignInLink {...styleName("button")}>
    <FormattedMessage id="webinar.sign.in" defaultMessage="Sign in to take part" />
  </SignInLink>
);

/** What the reader can do now. */
function NextStep(props: ReceptionProps) {
  const { meeting, membership, personId, styleName, canRegister, wayIn, hasJoined, onRegister, onJoin } =
    props;
  const intl = useIntl();
  // The order of these returns matters: each later step relies on the earlier ones, and the status
  // below is asked for a known person.
  if (!personId) return <SignIn styleName={styleName} />;
  if (canRegister)
    return (
      <button type="button" {...styleName("button")} onClick={onRegister}>
        <FormattedMessage id="webinar.register" defaultMessage="Take part" />
      </button>
    );
  const status = meeting.getStatus({ intl, userId: personId, userMembership: membership });
  // Either right is enough, so someone who may start the meeting gets the way in even if they are
  // not allowed to join it. Everyone else reads the status's help text.
  const isOpen = status.isAllowedToStart || status.isAllowedToJoin;
  if (!isOpen) return <p className="webinar_advice">{status.helpText}</p>;
  if (!wayIn)
    return (
      <p className="webinar_advice" role="status">
        <FormattedMessage id="webinar.preparing" defaultMessage="Your seat is being prepared …" />
      </p>
    );
  // The way in remains after joining, so a reader who has closed the other window can open it
  // again. A framed meeting needs only `onJoin`, while otherwise the link opens the address in a
  // new tab and `onJoin` is called as well.
  return (
    <>
      {hasJoined && (
        <p className="webinar_advice" role="status">
          <FormattedMessage
            id="webinar.joined.elsewhere"
            defaultMessage="You have joined. The meeting is in a window of its own."
          />
        </p>
      )}
      {wayIn.isFramed ? (
        <button type="button" {...styleName("button")} onClick={onJoin}>
          {status.linkText}
        </button>
      ) : (
        <AppLink {...styleName("button")} to={wayIn.url} openInNewTab onClick={onJoin}>
          {status.linkText}
        </AppLink>
      )}
    </>
  );
}

/** Where people wait until the meeting begins: who receives them, how long it takes, and the way in. */
export function ZEMLOReception(props: ReceptionProps) {
  const { meeting, membership, personId, profiles, styleName } = props;
  const status = meeting.getStatus({ intl: useIntl(), userId: personId, userMembership: membership });
  const { canceledAt } = meeting;
  // Ten minutes before the start the duration is 600000 ms and the countdown shows. From the start
  // on it is 0 or less and the countdown goes. A cancelled meeting has neither countdown nor next
  // step, only its status and hosts.
  const isAhead = !canceledAt && meeting.getDurationUntilStart().asMilliseconds() > 0;
  return (
    <div {...styleName("reception")}>
      <h2 {...styleName("title")}>{meeting.name}</h2>
      <p className="webinar_status" role="status">
        {status.text}
      </p>
      {isAhead && <Countdown meeting={meeting} />}
      {!canceledAt && <NextStep {...props} />}
      {profiles.length > 0 && (
        <div className="webinar_hosts">
          <h3>
            <FormattedMessage id="webinar.hosts" defaultMessage="With" />
          </h3>
          <PeopleList
            profiles={profiles}
            photoSize={PEOPLE_GALLERY_PHOTO_SIZES.SMALL}
            styleName={styleName}
          />
        </div>
      )}
    </div>
  );
}
