/*
 * Composes the content of the pages about people from header rows, rows and styled groups, and
 * hands it to the page helpers, which add name, roles and, for some pages, a route. The two
 * profile pages share one map of contents by theme, while the lists and the details look the same
 * in every theme. All of this only defines factories when the module loads; documents arise when a
 * page is built with a scope.
 */
import { groupOf } from "korvessa-collections/obj-factories/widget-configs/defaults/group/group";
import {
  AttendeesList,
  AttributesGroup,
  MeetingsGallery,
  PersonEdit,
} from "korvessa-collections/obj-factories/widget-configs/samples";
import {
  contentOf,
  headerRow,
  inStyle,
  named,
  row,
} from "korvessa-collections/templates/defaults/pages/content";
import {
  type ContentByTheme,
  inAllThemes,
} from "korvessa-collections/templates/defaults/pages/get-content-factory-by-theme";
import {
  presetPage,
  routedSystemPage,
  systemPage,
  withoutFooter,
} from "korvessa-collections/templates/defaults/pages/page-template";
import type { StyleAttributes } from "korvessa-schema/models/style-setting";
import { PRESET_PAGES_TYPES } from "korvessa-utilities/constants/preset-pages";
import { TYPES } from "korvessa-utilities/constants/system-pages";
import type { Factory } from "korvessa-vendor/factory";

const NARROW = { maxWidth: "1200px", contentMaxWidth: "1200px" } as const;

/**
 * The styles land on the group around PersonEdit, while the row outside it keeps NARROW for each
 * theme.
 */
const profile = (styles: Readonly<Partial<StyleAttributes>>): Factory =>
  contentOf(
    headerRow("HeaderGroup"),
    row("TopGroup", NARROW, named("MiddleGroup", inStyle(groupOf(PersonEdit), styles))),
  );

const wideProfile = profile({ widgetWidth: "100%", contentMaxWidth: "100%", marginTop: "17px" });

/**
 * The page looks up its entry by the theme in the scope when it is built. Only BIG_BUSINESS
 * departs from the shared wide form.
 */
const profileByTheme: ContentByTheme = {
  GREENCON: wideProfile,
  BLUE_ROCK: wideProfile,
  BIG_BUSINESS: profile({ contentMaxWidth: "90%" }),
  FUTURE_TECH: wideProfile,
};

export const AccountSettings = systemPage(TYPES.ACCOUNT_SETTINGS, "Edit my profile", profileByTheme);
export const WantToMeet = systemPage(TYPES.WANT_TO_MEET, "Want to Meet", profileByTheme);

const half = (name: string, widget: Factory): Factory =>
  named(name, inStyle(groupOf(widget), { widgetWidth: "50%", paddingLeft: "15px", paddingRight: "15px" }));

/**
 * Each half brings 15px of padding at its sides. AttributesGroup sets its own to 0, so the two
 * don't add up to 30px on the left.
 */
const details = contentOf(
  headerRow("HeaderGroup"),
  row(
    "AttributesAndContentGroup",
    NARROW,
    half(
      "MiddleLeftGroup",
      inStyle(AttributesGroup, { paddingTop: "0", paddingLeft: "0", paddingRight: "0", marginTop: "0" }),
    ),
    half("MiddleRightGroup", MeetingsGallery),
  ),
);

export const AttendeeDetails = withoutFooter(
  routedSystemPage(TYPES.ATTENDEE_DETAILS, "Attendee Details", inAllThemes(details)),
);

export const Attendees = withoutFooter(
  routedSystemPage(TYPES.ATTENDEES, "Attendees", inAllThemes(contentOf(AttendeesList))),
);

export const Speakers = withoutFooter(
  presetPage(PRESET_PAGES_TYPES.SPEAKERS, "Speakers", contentOf(AttendeesList)),
);
