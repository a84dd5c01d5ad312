/*
 * Shows a member's profile, notification settings, wishes and credits as tabs, of which the
 * address picks one. Every form here saves through the same save function, which is first given
 * the values the form began with and then the submitted fields, and sends just the difference to
 * the people update action. The tab content is built from a table of parts keyed by address, so
 * the table decides both which tabs exist and which addresses are valid. Choosing a tab pushes a
 * new address, and the active prop then selects the part.
 */
import appActions from "korvessa-ui/actions/app-actions";
import { showSaved } from "korvessa-ui/actions/flashes";
import { changesSince } from "korvessa-ui/components/people/edit/helpers";
import type { PersonFormValues } from "korvessa-ui/components/people/edit/helpers";
import { Delayed } from "korvessa-ui/components/shared/delayed";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import CeuList from "korvessa-ui/components/widgets/person-edit/ceu-list";
import { notificationValues, profileValues } from "korvessa-ui/components/widgets/person-edit/first-values";
import { NotificationPart } from "korvessa-ui/components/widgets/person-edit/notification-part";
import type { PartProps } from "korvessa-ui/components/widgets/person-edit/part-props";
import { PasswordForm } from "korvessa-ui/components/widgets/person-edit/password-form";
import { ProfileForm } from "korvessa-ui/components/widgets/person-edit/profile-form";
import WantToMeetList from "korvessa-ui/components/widgets/person-edit/want-to-meet-list";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import labelsForProfile from "korvessa-ui/containers/helpers/labels/for-profile-data";
import type { Community } from "korvessa-ui/contexts/community";
import type { AppDispatch } from "korvessa-ui/store-state";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { Suspense } from "korvessa-vendor/react";
import type { ReactNode } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

/**
 * Loaded apart from the rest, which is why the tabs below stand inside Suspense.
 */
const Tabs = lazyPart(() => import("korvessa-ui/components/shared/kit/tabs"));

const { ACCOUNT_SETTINGS, CEU, NOTIFICATION_SETTINGS, WANT_TO_MEET } = APP_PATHS;

/**
 * The part is given save instead of saveValues, since it can make the latter only after it has
 * worked out the initial values from the labels.
 */
type ProfilePartProps = Omit<PartProps, "saveValues"> &
  Readonly<{
    labels: readonly RecordIn<"labels">[];
    /**
     * Takes the values from before and returns the saver for one form, so that each form is
     * compared with its own beginning.
     */
    save: (before: PersonFormValues) => PartProps["saveValues"];
  }>;

/** The form begins with the member's labels too, so it waits for them. */
const ProfilePart = labelsForProfile()()(({ labels, save, ...props }: ProfilePartProps) => {
  // The same object fills the form and is the state against which save compares. Were the two
  // built differently, a field that nobody touched could be sent as a change.
  const initialValues = profileValues(props.profile, props.attributes, labels);
  return <ProfileForm {...props} initialValues={initialValues} saveValues={save(initialValues)} />;
});

type Props = WidgetViewProps<"PersonEdit"> &
  Readonly<{
    /** The part that the address means. */
    active?: string | undefined;
    appRouter: AppRouter;
    community: Community;
    attributes?: PartProps["attributes"];
    attributeWidgetConfigs?: PartProps["attributeWidgetConfigs"];
    /**
     * Also the _id of the person that save updates, so nothing but a placeholder is drawn while it
     * is missing.
     */
    personId: string | null | undefined;
    profile?: PartProps["profile"];
    user?: PartProps["user"];
  }>;

/** A member's own profile, settings and lists, each part under its own address. */
const PersonEdit = styleNames()(({
  active = ACCOUNT_SETTINGS,
  appRouter,
  community,
  personId,
  profile,
  user,
  ...props
}: Props) => {
  const dispatch = useDispatch<AppDispatch>();
  const { attributes = [], attributeWidgetConfigs, styleName, tagName, style } = props;
  // Has to stay below useDispatch: hooks must run in the same order on every render, with or
  // without a profile.
  if (!profile || !personId) return <Delayed />;

  /** Only what differs from before is sent: somebody else may have changed the rest meanwhile. */
  const save: ProfilePartProps["save"] = (before) => async (fields) => {
    // The labels are compared with those on the current profile, whatever the form began with. For
    // save({}) before.profile is undefined and spreads to nothing, which leaves labelsIds as the
    // one known field.
    const known = { ...before.profile, labelsIds: profile.labelsIds };
    const changes = changesSince(known, fields);
    // Returns as a success without a request, so a caller goes on to its own message just as after
    // a real update.
    if (Object.keys(changes).length === 0) return;
    await dispatch(appActions.getAction("people", "update")({ _id: personId, profile: changes }, {}));
  };
  const common = { profile, user, styleName, attributeWidgetConfigs };
  // Attributes that the member may not edit never reach the profile form.
  const own = attributes.filter(({ isEditable }) => isEditable);
  // Used twice below, as the start of the notification form and as the state its save compares
  // with; both must be the same values.
  const initialNotifications = notificationValues(profile);

  // The order of the entries is the order of the tabs. Each part is a function, so building the
  // table draws none of them, and the entry for wishes is spread in only when the community has
  // that feature.
  const parts: Readonly<Record<string, readonly [label: string, draw: () => ReactNode]>> = {
    [ACCOUNT_SETTINGS]: [
      "Profile",
      () => (
        <>
          <ProfilePart {...common} communityId={community._id} attributes={own} save={save} />
          <PasswordForm {...common} saveValues={save({})} />
        </>
      ),
    ],
    [NOTIFICATION_SETTINGS]: [
      "Notifications and privacy",
      () => (
        <NotificationPart
          {...common}
          initialValues={initialNotifications}
          saveValues={async (fields) => {
            // Awaited first, so that a rejected update skips the message and goes on to the form.
            await save(initialNotifications)(fields);
            dispatch(showSaved("Your settings are saved."));
          }}
        />
      ),
    ],
    ...(community.isSomeFeatureEnabled(COMMUNITY_FEATURES.WANT_TO_MEET) && {
      [WANT_TO_MEET]: [
        "Want to meet",
        () => <WantToMeetList personId={personId} communityId={community._id} styleName={styleName} />,
      ],
    }),
    [CEU]: [
      "Credits",
      () => <CeuList personId={personId} communityId={community._id} styleName={styleName} />,
    ],
  };
  // The event may have switched off what an old link leads to.
  const shown = Object.hasOwn(parts, active) ? active : ACCOUNT_SETTINGS;
  // Every tab needs its key and label, but only the shown one gets content; the others get false.
  // With the wishes switched off, their address has no key in parts, so shown becomes
  // ACCOUNT_SETTINGS and the profile is drawn.
  const items = Object.entries(parts).map(([key, [label, draw]]) => ({
    key,
    label,
    children: key === shown && draw(),
  }));
  // The active key follows from the address and is not kept as state here, so a click changes the
  // tab by way of the router. The query of the old address is dropped on the way.
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style} className="person-edit">
      <Suspense>
        <Tabs
          items={items}
          activeKey={shown}
          destroyOnHidden
          onChange={(key) => void appRouter.push((at) => at.reset(`/${key}`, { keepQuery: false }).value)}
        />
      </Suspense>
    </WidgetFrame>
  );
});

export default PersonEdit;
