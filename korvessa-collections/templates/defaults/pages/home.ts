/*
 * Defines the home page of an event app, whose widgets depend on the community it is built for.
 * The list of children is worked out from the scope at build time, so the community has to be
 * stored before the page is built. An account container gets an event picker, and other
 * communities get buttons and, with meetings switched on, the upcoming ones.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Scope } from "korvessa-collections/obj-factories/helpers/scopeable";
import Group from "korvessa-collections/obj-factories/widget-configs/defaults/group/group";
import {
  ButtonsNavigation,
  EventPickerFactory,
  UpcomingMeetings,
} from "korvessa-collections/obj-factories/widget-configs/samples";
import { around, named } from "korvessa-collections/templates/defaults/pages/content";
import { presetPage } from "korvessa-collections/templates/defaults/pages/page-template";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { defineFactory } from "korvessa-utilities/common/factories";
import { PRESET_PAGES_TYPES } from "korvessa-utilities/constants/preset-pages";
import type { Factory } from "korvessa-vendor/factory";

/**
 * Stored with the widget and used to find it again, here and for the banner. With another text,
 * the buttons of existing home pages would no longer be found.
 */
export const HOME_BUTTONS = "Mobile Home Screen Buttons";

/** Links belong to the id of their widget, so the buttons of a new home page take over that of the old ones. */
function homeButtons(communityId: unknown): Factory {
  const present = getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).findOne({
    communityId,
    widgetName: HOME_BUTTONS,
  });
  const buttons = named(HOME_BUTTONS, ButtonsNavigation);
  // Without a former widget no id is set here, and there are no links to take over.
  return present ? buttons.option("_id", present._id) : buttons;
}

function homeWidgets({ communityId }: Scope): Factory[] {
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne({ _id: communityId });
  if (!community) throw new Error(`There is no community "${String(communityId)}" for a home page`);
  // Returns before the buttons are made, so the home page of a container has no widget of that
  // name.
  if (community.isAccountContainer()) return [EventPickerFactory];
  const hasMeetings = community.isSomeFeatureEnabled(COMMUNITY_FEATURES.MEETINGS);
  return [homeButtons(communityId), ...(hasMeetings ? [UpcomingMeetings] : [])];
}

export const EventAppHome = presetPage(
  PRESET_PAGES_TYPES.HOME_EVENT_APP,
  "Home",
  around(defineFactory(Group).option("children", ["scope"], homeWidgets)),
);
