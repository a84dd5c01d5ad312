import { sanitizeHtmlWith, type SanitizeOptions } from "korvessa-utilities/common/strip-html";
import { getPurifier } from "korvessa-vendor/dompurify";

/** The server's sanitiser works in an emulated page that lasts as long as the process. */
export const serverSanitizeHtml = (html: string | null | undefined, options: SanitizeOptions = {}): string =>
  sanitizeHtmlWith(html, options, getPurifier());
