/*
 * Decides which parts of a list's toolbar are shown, from what the list offers and what its
 * community allows. shouldRender keeps no state and returns a plan of booleans; the list's own
 * functions are tested for being there and not called. The flags depend on one another:
 * showListFilter takes the place of both the search and the select-all box, and disableActions
 * turns off the actions on rows but neither exporting all nor meeting requests.
 */
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import type { CommunityFeature } from "korvessa-utilities/constants/community-features";

type Flag = boolean | null | undefined;

/** What of a community decides about the toolbar. */
export type ToolbarCommunity = Readonly<{
  isSomeFeatureEnabled: (...features: CommunityFeature[]) => boolean;
  allowWantToMeetOtherAttendees?: Flag;
  allowWantToMeetOrganizations?: Flag;
}>;

/** What a list offers its toolbar, as far as it decides which parts there are. */
export type ToolbarOffer = Readonly<{
  SwitchControlsComponent?: unknown;
  assign?: unknown;
  community?: ToolbarCommunity | null | undefined;
  disableActions?: Flag;
  duplicate?: unknown;
  exportAllType?: unknown;
  filter?: unknown;
  getSelectionMeta?: unknown;
  isSelected?: unknown;
  remove?: unknown;
  showCampaignTemplates?: Flag;
  /**
   * Left undefined it counts as true; null hides the button just as false does.
   */
  showExportButton?: Flag;
  showWantToMeetButton?: Flag;
  showListFilter?: Flag;
  showSwitch?: Flag;
  widgetConfig?: Readonly<{ _id?: string | undefined; showSwitch?: Flag }> | null | undefined;
  showProgress?: Flag;
  /**
   * Left undefined it follows from exportAllType, but an explicit false wins over a type that is
   * given.
   */
  showExportAllButton?: Flag;
}>;

/** Which parts a list's toolbar has. */
export function shouldRender({
  SwitchControlsComponent,
  assign,
  community,
  disableActions,
  duplicate,
  exportAllType,
  filter,
  getSelectionMeta,
  isSelected,
  remove,
  showCampaignTemplates,
  showExportButton = true,
  showWantToMeetButton: wantsToMeet = false,
  showListFilter,
  showSwitch,
  widgetConfig,
  showProgress,
  showExportAllButton = Boolean(exportAllType),
}: ToolbarOffer) {
  // No community means no feature, so polls and meeting requests stay off.
  const has = (feature: CommunityFeature): boolean => community?.isSomeFeatureEnabled(feature) ?? false;
  const isActive = !disableActions;
  const select = isActive && !showListFilter && Boolean(isSelected);
  // The list, the feature and at least one of the two permissions have to agree: with the feature
  // on and neither permission given there is no button.
  const wantToMeetButton =
    Boolean(wantsToMeet) &&
    has(COMMUNITY_FEATURES.WANT_TO_MEET) &&
    Boolean(community?.allowWantToMeetOtherAttendees || community?.allowWantToMeetOrganizations);
  // Rows can be chosen by hand or through a saved filter, but without getSelectionMeta neither
  // counts.
  const hasSelection = Boolean(getSelectionMeta) && (select || Boolean(showListFilter));
  // The actions flag stands for the group around the buttons and is worked out apart from theirs:
  // an empty offer gives exportButton true and actions false.
  return {
    listFilterSelect: Boolean(showListFilter),
    listFilterBuilder: Boolean(filter),
    select,
    actions: Boolean(showExportAllButton) || wantToMeetButton || hasSelection,
    switcher:
      Boolean(showSwitch && SwitchControlsComponent) && (!widgetConfig || Boolean(widgetConfig.showSwitch)),
    progress: Boolean(showProgress),
    search: !showListFilter,
    assignButton: isActive && Boolean(assign) && has(COMMUNITY_FEATURES.SURVEYS),
    duplicateButton: isActive && Boolean(duplicate),
    deleteButton: isActive && Boolean(remove),
    exportButton: isActive && Boolean(showExportButton),
    wantToMeetButton,
    campaignTemplatesListButton: isActive && Boolean(showCampaignTemplates),
    showExportAllButton: Boolean(showExportAllButton),
  };
}
