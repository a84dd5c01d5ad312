/*
 * Takes three functions off the library's default object, so that they can be imported by name.
 */
import queryString from "query-string";

export const { extract, parse, stringify } = queryString;
