/*
 * Gathers the HTML and MJML serializers under fixed names.
 */
import html from "./html/html";
import mjml from "./mjml/mjml";

export const EDITOR_SERIALIZERS = { HTML: html, MJML: mjml } as const;
