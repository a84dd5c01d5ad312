/*
 * Arranges a new private meeting or changes an existing one, as the address asks. The query is
 * read once when the form mounts, and its ids are checked for their shape. Then one of three
 * routes is taken: an existing meeting, a booth with its staff, or a plain new meeting. All three
 * load the community's calendar and time slot sets and end in the same form. On submit the values
 * become a document for the create or update method, and the person is led on to another page.
 */
import { PrivateMeetingEditor } from "korvessa-ui/components/meetings/private-meetings/editor";
import { useOrgStaffProfiles } from "korvessa-ui/components/widgets/organization-settings/leads/app/hooks/use-org-staff-profiles";
import { NotThere } from "korvessa-ui/components/widgets/not-there";
import { communityAware } from "korvessa-ui/composers/community-aware";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import calendarOfCommunity from "korvessa-ui/containers/helpers/meetings/calendars/by-current-community-data";
import { timeSlotSetsOfCommunity } from "korvessa-ui/containers/helpers/meetings/time-slot-sets/by-current-community-data";
import { forOrganizationData } from "korvessa-ui/containers/helpers/organizations/profiles/for-organization-data";
import { toDocument } from "korvessa-ui/containers/meetings/private-meetings/to-document";
import type { Values } from "korvessa-ui/containers/meetings/private-meetings/to-document";
import { withBusyStaff } from "korvessa-ui/containers/meetings/private-meetings/busy-staff";
import type { Community } from "korvessa-ui/contexts/community";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { useIsHere } from "korvessa-ui/hooks/use-is-here";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { showDone } from "korvessa-ui/notifications/notices";
import type { StoreState } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { stringToObject } from "korvessa-utilities/common/url/query-string-helper";
import { getUrl } from "korvessa-utilities/constants/system-pages";
import { useState } from "korvessa-vendor/react";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";
import type { ComponentProps } from "korvessa-vendor/react";
import { useSelector } from "korvessa-vendor/react-redux";

type Asked = Readonly<{
  recipientId?: string | undefined;
  organizationId?: string | undefined;
  backAfterSubmit?: string | undefined;
}>;

type Props = Asked &
  Readonly<{
    community: Community;
    calendar: RecordIn<"meetings-calendars"> | undefined;
    timeSlotSets: ComponentProps<typeof PrivateMeetingEditor>["timeSlotSets"];
    meeting?: RecordIn<"meetings"> | undefined;
    location?: RecordIn<"resources-locations"> | undefined;
    organizationProfile?: RecordIn<"organizations-profiles"> | undefined;
    allStaffBusyEvents?: readonly RecordIn<"meetings">[] | undefined;
    staffIds?: readonly string[];
    styleName: StyleName;
  }>;

/** Only an address within the event is one to go back to. */
const isPath = (target: string | undefined): target is string => /^\/(?![/\\])/.test(target ?? "");

/**
 * Wrapped once, outside any component. Wrapping during a render would make a new component type
 * each time, and React would mount the form anew.
 */
const Form = withReduxForm({ form: "privateMeetingForm" })(PrivateMeetingEditor);

function PrivateMeetingForm(props: Props) {
  const { meeting, backAfterSubmit } = props;
  const appRouter = useAppRouter();
  const isHere = useIsHere();
  const { call: create } = useMethod("meetings/meetings#create");
  const { call: update } = useMethod("meetings/meetings#update");

  // A backAfterSubmit of "1" goes one step back in the history, and a path within the site leads
  // there. Anything else falls to the meeting's page, or to the agenda when there is no id. So
  // "/people" is followed, while "//host" fails isPath and the meeting's page opens.
  const leave = (meetingId: string | undefined): void => {
    if (backAfterSubmit === "1") return appRouter?.goBack();
    const page = meetingId ? getUrl("MEETINGS_PRIVATE_DETAILS", { meetingId }) : getUrl("MY_AGENDA");
    const next = isPath(backAfterSubmit) ? backAfterSubmit : page;
    // The way back is not to lead into the form again, nor twice to the same page.
    if (appRouter?.history.routes.at(-2)?.pathname === next) appRouter.goBack();
    else appRouter?.replace(next);
  };
  const send = async (values: Values): Promise<void> => {
    const fields = toDocument(values, props);
    if (meeting) await update({ selector: { _id: meeting._id }, changes: fields });
    const created = meeting ? meeting._id : await create({ doc: fields });
    showDone(meeting ? "Meeting saved" : "Invitation sent");
    // Asked after the awaits, because the answer may have changed while the server was at work. A
    // call that rejects throws before this point, so there is neither a notice nor a change of
    // page. An answer of create that is not a string counts as no id.
    if (isHere()) leave(typeof created === "string" ? created : undefined);
  };
  return <Form {...props} send={send} onCancel={() => appRouter?.goBack()} />;
}

const withPlan = compose(
  communityAware({ callerName: "Edit" }),
  calendarOfCommunity(),
  timeSlotSetsOfCommunity()(),
);

const NewMeeting = withPlan(PrivateMeetingForm);
/** Whoever wants to change a meeting that is gone is not to invite people to another one. */
const ExistingMeeting = compose(
  withPlan,
  meetingById(),
)((props: Props) =>
  props.meeting ? (
    <PrivateMeetingForm {...props} />
  ) : (
    <NotThere subject="session" styleName={props.styleName} />
  ),
);
/**
 * The order counts: the profile is passed on as organizationProfile before withBusyStaff runs, and
 * the staff step needs the community that withPlan brings.
 */
const AtBooth = compose(
  withPlan,
  forOrganizationData(),
  adds(
    "withBooth",
    ({ profile }: Readonly<{ profile?: RecordIn<"organizations-profiles"> | undefined }>) => ({
      organizationProfile: profile,
    }),
  ),
  withBusyStaff,
  adds("withStaff", ({ organizationId = "", community }: Pick<Props, "organizationId" | "community">) => {
    const place = { organizationId, communityId: community._id };
    const { staffProfiles } = useOrgStaffProfiles({ ...place, clickedReassign: true });
    // Flattening drops profiles without a personId: "a", none and "b" give ["a", "b"].
    return { staffIds: staffProfiles.flatMap(({ personId }) => personId ?? []) };
  }),
)(PrivateMeetingForm);

/**
 * Missing values, lists and the empty string all become undefined, so that callers have a single
 * case to test.
 */
const textIn = (value: unknown): string | undefined =>
  typeof value === "string" && value ? value : undefined;

/** An address may name anything. What cannot be an id is nobody's. */
const idIn = (value: unknown): string | undefined => {
  const text = textIn(value);
  return text && RegEx.Id.test(text) ? text : undefined;
};

type EditProps = Readonly<{ meetingId?: string | undefined; styleName: StyleName }>;

function EditAsAsked({ meetingId, styleName }: EditProps) {
  const appRouter = useAppRouter();
  // The initializer runs once for each mount, so a later change of the query does not alter a form
  // that is being filled in. A remount reads the query again, and Edit brings one about by
  // changing the key.
  const [asked] = useState((): Asked => {
    const query = appRouter?.getQueryParams() ?? {};
    return {
      recipientId: idIn(query["recipientId"]),
      organizationId: idIn(query["organizationId"]),
      backAfterSubmit: textIn(query["backAfterSubmit"]),
    };
  });
  const shown = { ...asked, styleName };
  // A meetingId wins over whatever the query names. The key mounts the form anew for another
  // meeting, so that no local state is carried over.
  if (meetingId) return <ExistingMeeting key={meetingId} {...shown} meetingId={meetingId} />;
  return asked.organizationId ? <AtBooth {...shown} /> : <NewMeeting {...shown} />;
}

/** With whom the address asks for a meeting. */
function selectWhom({ routing }: StoreState): string | undefined {
  const { organizationId, recipientId } = stringToObject(routing);
  // The organization goes first, as in EditAsAsked. If its id is malformed, the recipient counts
  // instead.
  return idIn(organizationId) ?? idIn(recipientId);
}

/** Arranges a private meeting with those whom the address names, or changes one. */
export function Edit(props: EditProps) {
  const asked = useSelector(selectWhom);
  // When the address no longer names anybody, asked is undefined and whom keeps its last value, so
  // the key stays and the form is not mounted anew. Setting the state during render is allowed
  // here because the comparison with whom ends the loop after one more pass.
  const [whom, setWhom] = useState(asked);
  // The page stays when a link or the way back leads to a meeting with somebody else.
  if (asked && asked !== whom) setWhom(asked);
  return <EditAsAsked key={whom} {...props} />;
}
