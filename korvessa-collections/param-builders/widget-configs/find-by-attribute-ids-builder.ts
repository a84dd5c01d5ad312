/*
 * Selects widget configs whose `attributeId` is among the `attributeIds`, which are not optional
 * here.
 */
import { holdsOneOf, idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export default paramBuilder(idsSchema("attributeIds"), holdsOneOf("attributeIds", "attributeId"));
