import { XMLParser } from "korvessa-vendor/fast-xml-parser";

const parser = new XMLParser({
  ignoreAttributes: false,
  attributesGroupName: "_attributes",
  attributeNamePrefix: "",
  textNodeName: "_text",
  alwaysCreateTextNode: true,
  parseTagValue: false,
  parseAttributeValue: false,
  /** Also reads characters that are given by their numbers. */
  htmlEntities: true,
});

/**
 * XML as plain objects: an element's text stands under `_text`, its attributes under `_attributes`. Elements of the same
 * name are a list, a single one is not: `ensureArray` makes them equal.
 */
export const xmlToJson = (xml: string): unknown => parser.parse(xml, true);
