/*
 * Draws the head of a person's page: picture, name, company, title, labels and the buttons for
 * getting in touch. Props and the current user are first turned into what this reader may see, and
 * the markup then uses the filtered company and labels. The path back to an organisation's leads
 * is worked out once and serves both the link above the name and the way the meeting form is left.
 * The buttons are left out on mobile and on one's own page.
 */
import { HiddenMark } from "korvessa-ui/components/person/hidden-mark";
import { Portrait } from "korvessa-ui/components/person/portrait";
import { SchedulePrivateMeetingControl } from "korvessa-ui/components/shared/controls/schedule-private-meeting-controls";
import { SendMessageControl } from "korvessa-ui/components/shared/controls/send-message-controls";
import { WantToMeetControl } from "korvessa-ui/components/shared/controls/want-to-meet-control";
import { Label } from "korvessa-ui/components/shared/labels/label";
import { HeaderBackLink } from "korvessa-ui/components/widgets/page-header/header-back-link";
import { NotThere } from "korvessa-ui/components/widgets/not-there";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { RouteParams } from "korvessa-ui/router/routes";
import { formatFullNameWithCredentials } from "korvessa-utilities/common/people";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { ATTRIBUTE_COMPANY_NAME } from "korvessa-utilities/constants/attribute-types";
import { NAME_NOT_SHOWN } from "korvessa-utilities/constants/people";
import { CONFIGS, DETAIL_LIST_MAPPING, getUrl, TYPES } from "korvessa-utilities/constants/system-pages";
import { WANT_TO_MEET_TYPE } from "korvessa-utilities/constants/want-to-meet";

type Text = string | null | undefined;
/**
 * displaySignedInUsers marks an attribute whose value is shown only to readers who are signed in.
 */
type Attribute = Pick<RecordIn<"profiles-attributes">, "name" | "labelSetId" | "displaySignedInUsers">;

type Props = Readonly<{
  firstName?: Text;
  lastName?: Text;
  credentials?: Text;
  title?: Text;
  companyName?: Text;
  labels?: readonly RecordIn<"labels">[] | undefined;
  photoUrl?: string | undefined;
  /**
   * The membership is needed just for the mark of hidden people; without it no mark appears.
   */
  profile: Pick<RecordIn<"people-profiles">, "_id" | "personId"> &
    Partial<Pick<RecordIn<"people-profiles">, "membership">>;
  attributes?: readonly Attribute[] | undefined;
  /**
   * Looked up by the labelSetId of a label, to learn whether that label may be shown.
   */
  attributesByLabelSetId?: Readonly<Record<string, Attribute>> | undefined;
  /** The organisation from whose leads the reader has come. */
  organization?: Readonly<{ name?: Text }> | undefined;
  location?: Readonly<{ pathname: string }> | undefined;
  routeParams?: RouteParams | undefined;
  systemPageType?: string | undefined;
  styleName: StyleName;
  isMobile?: boolean | undefined;
  isShowingCurrentUser?: boolean | undefined;
}>;

/**
 * Base address for the links of the labels, which lead into a search of the list that belongs to
 * this detail page.
 */
const LIST_PATH = CONFIGS[DETAIL_LIST_MAPPING.ATTENDEE_DETAILS].route;

/** The way back to an organisation's leads, for those who have come from there. */
function pathToLeads({ routeParams, location, systemPageType }: Props): string | undefined {
  // Three things must come together: an organisation's id in the route, the leads segment in the
  // path and the attendee details as page type. If one is missing, for instance because no
  // location was given, the result is undefined and there is no way back to show.
  const organizationId = routeParams?.["organizationId"];
  const isFromLeads =
    location?.pathname.includes(`/${APP_PATHS.LEADS}`) && systemPageType === TYPES.ATTENDEE_DETAILS;
  return organizationId && isFromLeads ? getUrl("ORGANIZATION_LEADS", { organizationId }) : undefined;
}

/**
 * Stands apart from the header because that one cannot do without a profile: it reads personId
 * from it at once.
 */
export const PersonNotThere = ({ styleName }: Pick<Props, "styleName">) => (
  <NotThere subject="person" styleName={styleName} />
);

/** Who the page is about, and what its reader can do with them. */
export function PersonHeader(props: Props) {
  const { firstName, lastName, credentials, title, companyName, photoUrl, profile, styleName } = props;
  const { labels = [], attributes = [], attributesByLabelSetId = {}, organization } = props;
  const { routeParams, isMobile = false, isShowingCurrentUser = false } = props;
  const { userId } = useCurrentUser();
  // Signed-in readers see everything. For others an attribute is held back only if it says so; one
  // that is not found counts as shown, so a company name without its attribute, or a label whose
  // set has none here, is visible to everybody.
  const isShown = (attribute: Attribute | undefined): boolean =>
    userId !== null || !attribute?.displaySignedInUsers;
  // Found by the name of the attribute. It decides only about visibility, as the text itself comes
  // from the companyName prop.
  const company = attributes.find(({ name }) => name === ATTRIBUTE_COMPANY_NAME);
  const shownCompany = isShown(company) ? companyName : undefined;
  // From here on only the filtered labels may be used, or a reader who is not signed in would see
  // what is kept for members.
  const shownLabels = labels.filter(({ labelSetId }) => isShown(attributesByLabelSetId[labelSetId ?? ""]));
  // The first shown label answers for all of them, so they look alike. The tracker depends on that
  // label's id and runs again when another one comes first; with no labels the result is
  // undefined.
  const filled = useTracker(() => shownLabels[0]?.profileAttribute()?.isLabelFilled, [shownLabels[0]?._id]);
  // Also passed as backAfterSubmit, so a reader who came from the leads can return to them after
  // asking for a meeting.
  const leads = pathToLeads(props);
  // Shared by the three buttons, so that they address the same person. The recipient is the
  // personId, not the _id of the profile.
  const control = { styleName, routeParams, recipientId: profile.personId };
  return (
    <>
      <div {...styleName("aside")} data-cy="attendee-profile-pic">
        <Portrait {...styleName("image", "m-avatar")} person={props} photoUrl={photoUrl} />
      </div>
      <div {...styleName("main")}>
        {leads && (
          <div {...styleName("back")}>
            <HeaderBackLink
              styleName={styleName}
              text={`${organization?.name ?? ""} leads list`}
              path={leads}
            />
          </div>
        )}
        <h1 {...styleName("title")} data-cy="attendee-name">
          {formatFullNameWithCredentials({
            firstName: firstName ?? null,
            lastName: lastName ?? null,
            credentials: credentials ?? null,
          }) || NAME_NOT_SHOWN}
        </h1>
        {(shownCompany || title) && (
          <div {...styleName("meta")}>
            {shownCompany && <p>{shownCompany}</p>}
            {title && <p>{title}</p>}
          </div>
        )}
        <HiddenMark profile={profile} />
        {shownLabels.length > 0 && (
          <div {...styleName("labels")}>
            {shownLabels.map(({ _id, name, color, labelSetId }) => (
              <Label
                key={`${_id}_${profile._id}`}
                {...styleName("label")}
                {...{ name, color, isMobile, filled }}
                labelId={_id}
                fieldKey={labelSetId}
                linkToSearch
                linkToSearchBaseUrl={LIST_PATH}
              />
            ))}
          </div>
        )}
      </div>
      {!isMobile && !isShowingCurrentUser && (
        <div {...styleName("buttons")}>
          <WantToMeetControl {...control} type={WANT_TO_MEET_TYPE.PERSON} />
          <SchedulePrivateMeetingControl
            {...control}
            className="m-secondary"
            excludeButtonIcon
            backAfterSubmit={Boolean(leads)}
          />
          <SendMessageControl {...control} className="m-outline" excludeButtonIcon />
        </div>
      )}
    </>
  );
}
