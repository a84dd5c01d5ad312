import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import type { Community } from "korvessa-ui/contexts/community";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { AppDispatch } from "korvessa-ui/store-state";
import { objectToString } from "korvessa-utilities/common/url/query-string-helper";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { getSystemPageRoute, TYPES } from "korvessa-utilities/constants/system-pages";
import { Suspense, useState } from "korvessa-vendor/react";
import { useDispatch } from "korvessa-vendor/react-redux";

const TalkNowPopup = lazyPart(() => import("korvessa-ui/components/talk-now/popup"));

/** Outside of widgets the parts of a sheet are classes; buttons look as they do everywhere. */
const styleNameOfPopup: StyleName = (part, ...classNames) =>
  styleNameDefault(part === "inlineNotesSend" ? "button m-small" : part, ...classNames);

type Query = Readonly<Record<string, string | undefined>>;

type Props = Readonly<{
  community: Community | undefined;
  profile?: CurrentProfile | undefined;
  styleName?: StyleName;
}>;

/** Gives somebody the window of their calls, where the event has a trade show. It stands on all pages. */
export function TalkNowPopupContainer({ community, profile, styleName = styleNameOfPopup }: Props) {
  const appRouter = useAppRouter();
  const dispatch = useDispatch<AppDispatch>();
  const ringtoneUrl = useTracker(() => community?.talkNowRingtone()?.url, [community]);
  const [opened] = useState(() => new Set<string>());
  if (!community?.isSomeFeatureEnabled(COMMUNITY_FEATURES.TRADE_SHOW)) return null;
  if (!profile || !("membership" in profile)) return null;

  const communityId = community._id;
  const routeOf = (type: keyof typeof TYPES, parameters: Query): string =>
    getSystemPageRoute(communityId, type, parameters) ?? "/";
  // Whoever has left a meeting is not taken there again.
  const openMeetingPage = (meetingId: string): void => {
    if (opened.has(meetingId)) return;
    opened.add(meetingId);
    void appRouter?.push(routeOf(TYPES.MEETINGS_VIRTUAL_PRIVATE_DETAILS, { meetingId }));
  };
  const openScheduleMeetingPage = (query: Query): void => {
    const backAfterSubmit = routeOf(TYPES.ORGANIZATION_DETAILS, query);
    const asked = objectToString({ ...query, backAfterSubmit });
    void appRouter?.push(`${routeOf(TYPES.MEETINGS_PRIVATE, {})}#/?${asked}`);
  };
  return (
    <Suspense>
      <TalkNowPopup
        {...{ profile, dispatch, styleName, community, openMeetingPage, openScheduleMeetingPage }}
        ringtoneUrl={ringtoneUrl}
      />
    </Suspense>
  );
}
