/*
 * Takes only the choice of fields as options, because order and paging have no use for a single
 * document.
 */
import { fieldsBuilder } from "korvessa-utilities/param-builders/fields-builder";

export default fieldsBuilder;
