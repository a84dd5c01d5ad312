/*
 * Draws one person of a list and keeps whether their menu is open. The hooks gather what the menu
 * needs to know of the viewer, the device and the connection, and the card hands it on to
 * PersonCardActions. The memo compares only community, setCurrentRecipient and item, so any
 * further prop has to be added to isSame, or a change in it alone will not redraw the card.
 */
import { HiddenMark } from "korvessa-ui/components/person/hidden-mark";
import { Portrait } from "korvessa-ui/components/person/portrait";
import { RibbonList } from "korvessa-ui/components/person/ribbons";
import type { CardBodyProps } from "korvessa-ui/components/shared/cards/card";
import { PersonCardActions } from "korvessa-ui/components/shared/cards/person-card-actions";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useDeviceData } from "korvessa-ui/hooks/use-device-data";
import { useIsConnected } from "korvessa-ui/hooks/use-is-connected";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { AppDispatch } from "korvessa-ui/store-state";
import { cropImage } from "korvessa-utilities/common/images";
import { formatFullNameWithCredentials } from "korvessa-utilities/common/people";
import { PEOPLE_GALLERY_PHOTO_DIMENSIONS } from "korvessa-utilities/constants/widgets";
import { NAME_NOT_SHOWN } from "korvessa-utilities/constants/people";
import { isEqual } from "korvessa-vendor/lodash";
import { memo, useState } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

/**
 * Lets other modules import the menu together with the card.
 */
export { PersonCardActions };

type Props = CardBodyProps<RecordIn<"people-profiles">> &
  Readonly<{
    /** Opens the list's form for a message to the person. */
    setCurrentRecipient?: ((personId: string) => void) | undefined;
  }>;

/** A list is drawn several times for each of its pages, mostly with the same people. */
const isSame = (previous: Props, next: Props): boolean =>
  previous.community === next.community &&
  previous.setCurrentRecipient === next.setCurrentRecipient &&
  isEqual(previous.item, next.item);

/** Somebody in a list: picture, name, job, ribbons, and a menu of what can be done with them. */
export const PersonCard = memo(function PersonCard({ item, community: given, setCurrentRecipient }: Props) {
  // Each card has its own state, so opening one menu leaves the others as they are. A change here,
  // or in a hook below, redraws the card even if isSame finds the props equal.
  const [visible, setVisible] = useState(false);
  const dispatch: AppDispatch = useDispatch();
  // May be missing, and so may the community; the menu is drawn only when both are there, while
  // picture and texts do not wait for them.
  const appRouter = useAppRouter();
  const current = useCommunity();
  // The community handed in by the list goes before the current one.
  const community = given ?? current;
  // These two belong to the viewer. The person on the card goes to the menu apart from them, as
  // cardPersonId and item.
  const { personId, profile } = useCurrentUser();
  // Decides whether the menu opens as an overlay or as a popover.
  const { isMobile } = useDeviceData({ name: "PersonCard" });
  const { isConnected } = useIsConnected();
  const ribbonLabels = useTracker(() => item.ribbonLabels(), [item]);
  // An empty result gets the substitute text too, so the heading is not left blank. The menu
  // receives the same text.
  const name = formatFullNameWithCredentials(item) || NAME_NOT_SHOWN;
  // photoUrl is asked and cropped only when the person has a picture of their own. Otherwise
  // Portrait gets undefined and has to do without.
  const hasPhoto = Boolean(item.picture?.url);
  return (
    <>
      <Portrait
        className="flexcard_photo"
        person={item}
        photoUrl={hasPhoto ? cropImage(item.photoUrl(), PEOPLE_GALLERY_PHOTO_DIMENSIONS.small) : undefined}
      />
      <div className="flexcard_body">
        <h3 className="flexcard_title">{name}</h3>
        {item.title && <p className="flexcard_text">{item.title}</p>}
        {item.companyName && <p className="flexcard_text m-quiet">{item.companyName}</p>}
        <HiddenMark profile={item} className="flexcard_text m-quiet" />
        <RibbonList ribbonLabels={ribbonLabels} />
      </div>
      {appRouter && community && (
        <PersonCardActions
          {...{ visible, setVisible, appRouter, community, profile, personId, item, dispatch, isConnected }}
          cardPersonId={item.personId}
          formattedFullNameWithCredentials={name}
          setCurrentRecipient={setCurrentRecipient}
          isMobile={isMobile}
        />
      )}
    </>
  );
}, isSame);
