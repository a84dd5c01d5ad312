/*
 * Builds the booth's call section out of one hook's answer about its sessions. While sessions are
 * running it offers the action button; before that, if a remaining time is known, it shows the
 * countdown. The staff list stands below in either case. The parts come through dynamic imports,
 * so the section is wrapped in a Suspense boundary.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { useTalkNowMeetings } from "korvessa-ui/components/talk-now/hooks";
import scrollTarget from "korvessa-ui/composers/scroll-target/scroll-target";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { compose } from "korvessa-ui/util/compose/composer";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { Suspense } from "korvessa-vendor/react";

/**
 * Each part is a dynamic import, which keeps its code out of this module; rendering one needs the
 * Suspense boundary further down.
 */
const ActionButton = lazyPart(
  () => import("korvessa-ui/components/widgets/organization-detail/talk-now-action-button"),
);
const StaffList = lazyPart(
  () => import("korvessa-ui/components/widgets/organization-detail/talk-now-staff-list"),
);
const TalkNowTimer = lazyPart(
  () => import("korvessa-ui/components/widgets/organization-detail/talk-now-timer"),
);

type Props = Readonly<{
  organization: RecordIn<"organizations">;
  personId?: string | null | undefined;
  communityId: string;
  community: Community;
  isMobile?: boolean | undefined;
  widgetConfig?: Readonly<{ _id: string }> | undefined;
  styleName: StyleName;
}>;

/** Where visitors call the staff of a booth, or see when they can. */
export const TalkNowContainer = compose(
  styleNames(),
  scrollTarget({
    // The scroll target is named after the widget's id: an _id of "a1" gives "widget-a1".
    getName: ({ widgetConfig }: Pick<Props, "widgetConfig">) => `widget-${widgetConfig?._id}`,
  }),
)(function TalkNow({ organization, personId, communityId, community, isMobile, styleName }: Props) {
  const { _id: organizationId } = organization;
  const { isLoading, isRunning, nextSession, allSessions, timeUntilStart } = useTalkNowMeetings({
    community,
    organizationId,
  });
  // Asks for the organisation's memberships in this community, and again when either id changes.
  // It has to stay above the early return, since React needs the same hooks in the same order on
  // each render.
  useTracker(() => {
    subscribe("organizations/memberships#byOrganizationId", { communityId, organizationId });
  }, [communityId, organizationId]);
  // Without a next session the whole section is left out, staff list included, so below this line
  // nextSession is set.
  if (isLoading || !nextSession) return null;
  // Shared by the action button and the staff list; the timer takes fewer props and gets them by
  // name.
  const common = { personId, isMobile, styleName, community, communityId, allSessions, organization };
  return (
    // The frame comes with what stands in it.
    <Suspense>
      <section {...styleName("section", "talk-now", "m-bordered")}>
        {isRunning && (
          <>
            <h3 {...styleName("heading")}>Talk to us now</h3>
            <ActionButton {...common} currentSession={nextSession} />
          </>
        )}
        {!isRunning && timeUntilStart && (
          <>
            <TalkNowTimer
              {...{ community, allSessions, timeUntilStart }}
              orgProfile={organization.profileFor(communityId)}
              currentSession={nextSession}
            />
            <p className="talk-now__explanation">
              <Icon name="far fa-info-circle" /> During the trade-show hours, connect with a booth staff rep.
              in a live 1:1 call
            </p>
          </>
        )}
        <StaffList {...common} nextSession={nextSession} isRunning={isRunning} />
      </section>
    </Suspense>
  );
});
