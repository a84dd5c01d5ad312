/*
 * Finds out from the body's data attributes which error page this is and starts its behaviour,
 * passing window resizes on because the body gets none itself.
 */
import { ErrorPage, type ErrorPageType } from "./error-page";

const TYPES: readonly ErrorPageType[] = ["404", "503", "maintenance"];

const { body } = document;
const { type: given, statusPage } = body.dataset;
const type = TYPES.find((one) => one === given);
const content = document.querySelector<HTMLElement>(".content-container");

if (type && content) {
  const page = new ErrorPage(body, content, type);
  page.initialize();
  addEventListener("resize", () => body.dispatchEvent(new Event("resize")));
  void page.fetchStatus(statusPage);
}
