import { Portrait } from "korvessa-ui/components/person/portrait";
import { Ribbons } from "korvessa-ui/components/person/ribbons";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { cropImage } from "korvessa-utilities/common/images";
import { textOf } from "korvessa-utilities/common/operation";
import { formatFullNameWithCredentials } from "korvessa-utilities/common/people";
import { stripHtml } from "korvessa-utilities/common/html-text";
import { DEFAULT_PROFILE_IMAGE_URL, NAME_NOT_SHOWN } from "korvessa-utilities/constants/people";
import { MEMBERSHIP_STATUS } from "korvessa-utilities/constants/private-meeting";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import type { ValueOf } from "korvessa-utilities/constants/table";
import {
  PEOPLE_GALLERY_ITEM_SIZES,
  PEOPLE_GALLERY_NAME_PARTS,
  PEOPLE_GALLERY_PHOTO_DIMENSIONS,
  PEOPLE_GALLERY_PHOTO_SIZES,
} from "korvessa-utilities/constants/widgets";
import type { MouseEvent, ReactNode } from "korvessa-vendor/react";

export type PhotoSize = ValueOf<typeof PEOPLE_GALLERY_PHOTO_SIZES>;

type Text = string | null | undefined;

/** A profile, or anything else that has a name like one. */
export type ShownPerson = Readonly<{
  _id?: string | undefined;
  personId?: Text;
  firstName?: Text;
  lastName?: Text;
  credentials?: Text;
  labelsIds?: readonly string[] | undefined;
}>;

export type PersonProps = Readonly<{
  profile: ShownPerson;
  photoUrl?: string | undefined;
  photoSize?: PhotoSize | undefined;
  itemSize?: PhotoSize | undefined;
  /** The fields that are shown, in their order. */
  displayAttributeKeys?: readonly string[] | undefined;
  /** The field that is shown in the place of the title. */
  titleAttribute?: Readonly<{ name?: string | undefined }> | null | undefined;
  className?: string | undefined;
  styleName?: StyleName | undefined;
  enableLink?: boolean | undefined;
  linkTarget?: string | undefined;
  enableRibbons?: boolean | undefined;
  /** The labels are here already, or are brought by others. */
  skipLabelsSubscription?: boolean | undefined;
  /** An answer to an invitation, or that somebody can be called. */
  status?: string | undefined;
  /** Offers to take the person away. */
  onDelete?: ((event: MouseEvent) => void) | undefined;
  /** The tile stands on a card, where there is little room. */
  isCard?: boolean | undefined;
  skipCropping?: boolean | undefined;
  actionButtons?: ReactNode;
}>;

const { FIRST_NAME, LAST_NAME, TITLE } = PEOPLE_GALLERY_NAME_PARTS;
const USUAL_KEYS: readonly string[] = [FIRST_NAME, LAST_NAME, TITLE];
/** They make up the first line. */
const IN_NAME: readonly string[] = [FIRST_NAME, LAST_NAME, "credentials"];

/** What each status means, and the icon that says so. */
const STATUSES: Readonly<Record<string, Readonly<{ text: string; icon: string }>>> = {
  [MEMBERSHIP_STATUS.ACCEPTED.value]: { text: "Accepted", icon: "fas fa-check-circle" },
  [MEMBERSHIP_STATUS.UNRESPONDED.value]: { text: "Not answered yet", icon: "fas fa-question-circle" },
  [MEMBERSHIP_STATUS.DECLINED.value]: { text: "Declined", icon: "fas fa-times-circle" },
  "talk-now-available": { text: "Available", icon: "fas fa-circle" },
};

/** The name, as far as it is to be shown. Who asks for other fields alone means them beside the name. */
function nameOf({ firstName, lastName, credentials }: ShownPerson, keys: readonly string[]): string {
  const isChosen = keys.includes(FIRST_NAME) || keys.includes(LAST_NAME);
  const shows = (key: string): boolean => !isChosen || keys.includes(key);
  return formatFullNameWithCredentials({
    firstName: shows(FIRST_NAME) ? (firstName ?? null) : null,
    lastName: shows(LAST_NAME) ? (lastName ?? null) : null,
    credentials: shows("credentials") ? (credentials ?? null) : null,
  });
}

/** The values of the other fields that are texts; labels and files have no place on a tile. A card has one line for them. */
function linesOf(profile: ShownPerson, keys: readonly string[], isCard: boolean): string[] {
  const lines = keys
    .filter((key) => !IN_NAME.includes(key))
    .map((key) => stripHtml(textOf(profile, key)).trim())
    .filter(Boolean);
  return isCard && lines.length > 1 ? [lines.slice(0, 2).join(", ")] : lines;
}

/** One person with picture and name: in galleries, among the speakers of a meeting, beside a call. */
export function Person({
  profile,
  photoUrl,
  photoSize = PEOPLE_GALLERY_PHOTO_SIZES.MEDIUM,
  itemSize = PEOPLE_GALLERY_ITEM_SIZES.MEDIUM,
  displayAttributeKeys = USUAL_KEYS,
  titleAttribute,
  className,
  styleName = styleNameDefault,
  enableLink = true,
  linkTarget,
  enableRibbons = true,
  skipLabelsSubscription,
  status,
  onDelete,
  isCard = false,
  skipCropping = false,
  actionButtons,
}: PersonProps) {
  const keys = displayAttributeKeys.map((key) =>
    key === TITLE && titleAttribute?.name ? titleAttribute.name : key,
  );
  const name = nameOf(profile, keys) || NAME_NOT_SHOWN;
  const photo =
    photoUrl && photoUrl !== DEFAULT_PROFILE_IMAGE_URL && !skipCropping
      ? cropImage(photoUrl, PEOPLE_GALLERY_PHOTO_DIMENSIONS[photoSize])
      : photoUrl;
  const meaning = status ? STATUSES[status] : undefined;
  const classes = [
    `m-${photoSize}`,
    `m-item-${itemSize}`,
    isCard && "m-card",
    status && `m-${status}`,
    className,
  ];
  const content = (
    <>
      <Portrait {...styleName("personPhoto")} person={profile} photoUrl={photo} />
      <span {...styleName("personInfo")}>
        <span {...styleName("personName")}>{name}</span>
        {linesOf(profile, keys, isCard).map((line) => (
          <span key={line} {...styleName("personText")}>
            {line}
          </span>
        ))}
        {meaning && (
          <span {...styleName("personStatus")}>
            <Icon name={meaning.icon} /> {meaning.text}
          </span>
        )}
        {enableRibbons && profile.labelsIds !== undefined && (
          <Ribbons profile={profile} skipLabelsSubscription={skipLabelsSubscription} />
        )}
        {actionButtons}
      </span>
      {onDelete && (
        <button type="button" className="person_delete" aria-label={`Remove ${name}`} onClick={onDelete}>
          <Icon name="far fa-times" />
        </button>
      )}
    </>
  );
  const tile = styleName("person", classes);
  if (!enableLink || !profile.personId) return <span {...tile}>{content}</span>;
  return (
    <AppLink
      {...tile}
      to={getUrl("ATTENDEE_DETAILS", { personId: profile.personId })}
      openInNewTab={linkTarget === "_blank"}
    >
      {content}
    </AppLink>
  );
}
