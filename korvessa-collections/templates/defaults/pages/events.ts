/*
 * Builds pages around one event picker with its switch shown, without a footer. The type and the
 * name are parameters because the table of system pages makes a second such page for another type.
 */
import { EventPickerFactory } from "korvessa-collections/obj-factories/widget-configs/samples";
import { contentOf } from "korvessa-collections/templates/defaults/pages/content";
import { routedSystemPage, withoutFooter } from "korvessa-collections/templates/defaults/pages/page-template";
import { defineFactory } from "korvessa-utilities/common/factories";
import { type SystemPageType, TYPES } from "korvessa-utilities/constants/system-pages";
import type { Factory } from "korvessa-vendor/factory";

/** A page that lists the organiser's events. */
export const createEventsPage = (type: SystemPageType, name: string): Factory =>
  withoutFooter(
    routedSystemPage(type, name, contentOf(defineFactory(EventPickerFactory).attr("showSwitch", true))),
  );

/**
 * Shares its type with the one link in the menu of an account container.
 */
export const UpcomingEventsPage = createEventsPage(TYPES.UPCOMING_EVENTS, "Upcoming Events");
