/*
 * Builds a site with its main layout nested in it. The layout is built once, in the option
 * `_mainLayout`, and read twice, so `mainLayoutId` is the id of the very layout in `mainLayout`.
 * Its scope carries the site's id. Without a layout both fields are undefined.
 */
import entity, { same } from "korvessa-collections/obj-factories/helpers/entity";
import { buildNested, type Scope } from "korvessa-collections/obj-factories/helpers/scopeable";
import { Layouts } from "korvessa-collections/obj-factories/widget-configs/defaults/layouts";
import { defineFactory } from "korvessa-utilities/common/factories";
import { SITES } from "korvessa-utilities/constants/sites";
import type { Factory } from "korvessa-vendor/factory";

/** One face of a community with the root of its layouts, which the option `mainLayout` makes. */
export const Site = defineFactory(entity)
  .attr("communityId", ["communityId"], same)
  .option("mainLayout", Layouts)
  .option(
    "_mainLayout",
    ["mainLayout", "scope", "_id"],
    (layout: Factory | undefined, scope: Scope, siteId: string) =>
      layout && buildNested(layout, { ...scope, siteId }),
  )
  .attr("mainLayout", ["_mainLayout"], same)
  .attr("mainLayoutId", ["_mainLayout"], (layout?: Readonly<{ _id: string }>) => layout?._id);

/**
 * Both kinds of site differ from `Site` in their type alone.
 */
export const EventApp = defineFactory(Site).attr("type", SITES.EVENT_APP.type);
export const Website = defineFactory(Site).attr("type", SITES.WEBSITE.type);
