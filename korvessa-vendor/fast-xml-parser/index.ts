/*
 * Loads the XML library on the server only and hands out its builder, parser and validator.
 */
import type * as FastXmlParser from "fast-xml-parser";
import { absentOnClient } from "korvessa-vendor/server-only";

const library: typeof FastXmlParser =
  KORVESSA_SIDE === "server" ? await import("fast-xml-parser") : absentOnClient();

export type { X2jOptions, XmlBuilderOptions } from "fast-xml-parser";
export const { XMLBuilder, XMLParser, XMLValidator } = library;
