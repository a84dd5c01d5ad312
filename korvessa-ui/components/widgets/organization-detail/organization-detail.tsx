/*
 * Puts together the page of an organisation, with tabs in the main column and the booth beside
 * them. It finds the organisation's profile for the community first, and shows a notice if that or
 * the organisation is missing. From the widget's settings, files and meetings it then prepares the
 * contents of each tab, and drops the tabs that have nothing to offer. Starred files appear twice
 * on purpose of the layout: in the overview or booth, and again in the complete list of files.
 */
import { FilesListVideoView } from "korvessa-ui/components/files/files-videos-list";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { About } from "korvessa-ui/components/widgets/organization-detail/about";
import type { Attributes } from "korvessa-ui/components/widgets/organization-detail/attributes";
import { Booth } from "korvessa-ui/components/widgets/organization-detail/booth";
import { NotThere } from "korvessa-ui/components/widgets/not-there";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { AttributesData } from "korvessa-ui/containers/attributes-group/helpers";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import type { FilePermissions } from "korvessa-ui/containers/widgets/files-list/helpers";
import type { FileLists } from "korvessa-ui/containers/widgets/files-list/sort-files";
import type { Community } from "korvessa-ui/contexts/community";
import { useOpenTab } from "korvessa-ui/hooks/use-open-tab";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { FILE_SORT_FIELDS } from "korvessa-utilities/constants/files";
import { WIDGET_MODES } from "korvessa-utilities/constants/messages";
import { sortBy } from "korvessa-vendor/lodash";
import { Suspense } from "korvessa-vendor/react";
import type { ComponentProps, ReactNode } from "korvessa-vendor/react";

/**
 * Both are loaded when first rendered, which is why each stands inside a Suspense below.
 */
const Messages = lazyPart(() => import("korvessa-ui/containers/messages/messages"));
const Tabs = lazyPart(() => import("korvessa-ui/components/shared/kit/tabs"));

/** Showcases of organisations are short; more sessions are in the agenda. */
const USUAL_LIMIT = 10;

type Props = WidgetViewProps<"OrganizationDetail"> &
  Omit<WidgetPlace, "widgetConfig"> &
  AttributesData &
  FileLists &
  Readonly<{
    /**
     * May be undefined, in which case the notice is shown in place of the page.
     */
    organization?: RecordIn<"organizations"> | undefined;
    communityId: string | null | undefined;
    community: Community;
    personId?: string | null | undefined;
    location?: RecordIn<"resources-locations"> | null | undefined;
    meetings?: readonly RecordIn<"meetings">[];
    /** The widget's sheet, for the parts that name their elements themselves. */
    css?: ComponentProps<typeof Attributes>["css"];
    permissions?: FilePermissions | undefined;
  }>;

/**
 * The key is what links and the tab bar use to find a tab; the children are ready-made elements.
 */
type Tab = Readonly<{ key: string; label: string; children: ReactNode }>;

/** Links to a message of the booth lead to its discussion. */
const findLinked = ({ messageId }: Readonly<Record<string, unknown>>) => (messageId ? "chat" : undefined);

/**
 * A component of its own, so the hook for the open tab runs only where tabs are shown, and its
 * state ends with the keyed container around it.
 */
function BoothTabs({ tabs }: Readonly<{ tabs: readonly Tab[] }>) {
  // Only the tabs that are really there are offered to the hook, so the list changes with the
  // files and the discussion.
  const keys = tabs.map(({ key }) => key);
  return <Tabs items={[...tabs]} {...useOpenTab(keys, findLinked)} />;
}

/** The page of an organisation: who it is, whom one meets there, and what it shows. */
const OrganizationDetailWidget = styleNames()(function OrganizationDetailWidget(props: Props) {
  const { widgetConfig, styleName, tagName, style, isMobile, page, css, location } = props;
  const { organization, communityId, community, personId, attributesData, permissions } = props;
  const { meetings = [], videos, nonVideos, recordingVideos } = props;
  // Stays undefined without an organisation, so the check below covers both.
  const profile = organization?.profileFor(communityId);
  // The check for the community also narrows its type, as the parts below need a string.
  if (!organization || !profile || !communityId)
    return (
      <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
        <NotThere subject="organization" styleName={styleName} />
      </WidgetFrame>
    );
  const { disableChat = false, disablePolls = false } = widgetConfig;
  // Defaults apply to undefined only. A limit of 0 therefore stays 0, cuts the sessions to an
  // empty list and hides their section.
  const { detachDescription, tradeshowHelpText, showcaseMeetingLimit = USUAL_LIMIT } = widgetConfig;
  // The profile's text goes before that of the organisation. An empty text in the profile still
  // counts as set, so it does not fall back and no description is shown.
  const description = detachDescription ? undefined : (profile.description ?? organization.description);
  const allVideos = [...videos, ...recordingVideos];
  // Files without a position go to the end, since Infinity sorts after every finite number.
  // Positions 2, none and 1 come out as 1, 2, none, and files that tie keep the order they came
  // in.
  const inOrder = <File extends Readonly<{ position?: number | undefined }>>(files: readonly File[]) =>
    sortBy(files, ({ position }) => position ?? Infinity);
  // Shared by the files tab and the booth, so both list files by position and without a way to
  // delete.
  const list = { styleName, permissions, showDelete: false, sortByField: FILE_SORT_FIELDS.POSITION } as const;
  const about = (
    <About
      {...{ description, styleName, attributesData, page, css, communityId, personId }}
      profileId={profile._id}
      films={inOrder(allVideos.filter(({ isHighlighted }) => isHighlighted))}
      showcase={meetings.slice(0, showcaseMeetingLimit)}
      hasPolls={!disablePolls}
    />
  );
  // Gets all videos, recordings included, and not only those with a star.
  const files = (
    <FilesListVideoView
      {...list}
      files={props.files}
      videos={inOrder(allVideos)}
      nonVideos={nonVideos}
      tagName="div"
    />
  );
  const chat = (
    <div {...styleName("chat")}>
      <Suspense>
        <Messages forumMode={WIDGET_MODES.INTERPOLATED} {...{ css, widgetConfig, page }} />
      </Suspense>
    </div>
  );
  // Used only as a condition. The discussion needs a setting that allows it, a known person and
  // the community's feature.
  const hasChat =
    !disableChat &&
    personId &&
    community.isSomeFeatureEnabled(COMMUNITY_FEATURES.ORGANIZATION_MESSAGES.value);
  // Counts what the tab lists: 2 videos, 1 recording and 3 documents give "Files (6)". At 0 the
  // tab is left out.
  const fileCount = allVideos.length + nonVideos.length;
  // The first entry is unconditional, so a length of 1 means that there is nothing to switch
  // between.
  const tabs: readonly Tab[] = [
    { key: "about", label: "About", children: about },
    ...(fileCount > 0 ? [{ key: "files", label: `Files (${fileCount})`, children: files }] : []),
    ...(hasChat ? [{ key: "chat", label: "Discussion", children: chat }] : []),
  ];
  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
      {/* The next booth begins with its first tab, and plays no film of the last one. */}
      <div key={organization._id} {...styleName("columns")}>
        <div {...styleName("main")}>
          {tabs.length > 1 ? (
            <Suspense fallback={<div className="tabs-coming">{about}</div>}>
              <BoothTabs tabs={tabs} />
            </Suspense>
          ) : (
            about
          )}
        </div>
        <Booth
          {...{ organization, profile, location, list, tradeshowHelpText, widgetConfig }}
          {...{ community, communityId, personId, isMobile, css, styleName }}
          files={inOrder(nonVideos.filter(({ isHighlighted }) => isHighlighted))}
        />
      </div>
    </WidgetFrame>
  );
});

export default OrganizationDetailWidget;
