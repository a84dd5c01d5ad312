import findByAttributeIds from "korvessa-collections/param-builders/widget-configs/find-by-attribute-ids-builder";
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** The widgets that show any of the attributes, in every community. */
export default createQueryBuilder(findByAttributeIds, optionsForFind);
