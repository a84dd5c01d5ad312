/*
 * Builds a page together with its widgets. The page's id is put into the scope as `pageId`, so the
 * nested widgets can refer to the page before it is stored. Passing undefined as `content` gives a
 * page without widgets.
 */
import entity, { same } from "korvessa-collections/obj-factories/helpers/entity";
import { buildNested, type Scope } from "korvessa-collections/obj-factories/helpers/scopeable";
import { Content } from "korvessa-collections/obj-factories/widget-configs/defaults/group-columns/group-columns";
import { defineFactory } from "korvessa-utilities/common/factories";
import type { Factory } from "korvessa-vendor/factory";

/** A page with the tree of its widgets, which the option `content` makes. */
const Page = defineFactory(entity)
  .attr("communityId", ["communityId"], same)
  .option("content", Content)
  .attr(
    "content",
    ["content", "scope", "_id"],
    (content: Factory | undefined, scope: Scope, pageId: string) =>
      content && buildNested(content, { ...scope, pageId }),
  );

export default Page;
