/*
 * Base for pictures: an entity that takes its community and user from the scope.
 */
import entity, { same } from "korvessa-collections/obj-factories/helpers/entity";
import { defineFactory } from "korvessa-utilities/common/factories";

const Image = defineFactory(entity)
  .attr("communityId", ["communityId"], same)
  .attr("userId", ["userId"], same);

export default Image;
