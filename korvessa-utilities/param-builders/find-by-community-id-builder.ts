/*
 * Finds records whose `communityId` equals the one in the terms; records without a community stay
 * out.
 */
import { equalsId, idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByCommunityConverter = equalsId("communityId");

export const findByCommunityIdBuilder = paramBuilder(idSchema("communityId"), findByCommunityConverter);
