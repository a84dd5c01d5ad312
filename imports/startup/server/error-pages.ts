import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { type Addresses, ERROR_PAGE_TYPES, renderErrorPage } from "app/error-pages/render";
import { setting } from "korvessa-platform/settings";
import { respond } from "korvessa-platform/web/respond";
import { route } from "korvessa-platform/web/routes";
import { NOT_FOUND_PATH } from "korvessa-utilities/common/ssr";
import { serviceAddress } from "korvessa-utilities/constants/service-address";

function addressesOfInstallation(): Addresses {
  const id = setting("public.consentNoticeId");
  const script = serviceAddress("consentNotice", "https://cdn.cookielaw.org/scripttemplates/otSDKStub.js");
  return {
    // At the app's own host there is no event, only this page again.
    home: serviceAddress("home", ""),
    supportMail: serviceAddress("supportMail", ""),
    statusPage: serviceAddress("statusPage", "").replace(/\/+$/, ""),
    ...(typeof id === "string" && id !== "" && { consentNotice: { script, id } }),
  };
}

const scriptIn = (clientFolder: string): string =>
  readFileSync(join(clientFolder, "error-pages/error-page.js"), "utf8");

/**
 * Writes the pages that a web server in front of this one shows when it gets no answer. They outlive this process, so
 * they lie beside the store.
 */
export function writeErrorPages(clientFolder: string, dataFolder: string): void {
  const folder = join(dataFolder, "error-pages");
  const script = scriptIn(clientFolder);
  mkdirSync(folder, { recursive: true });
  for (const type of ERROR_PAGE_TYPES)
    writeFileSync(join(folder, `${type}.html`), renderErrorPage(type, addressesOfInstallation(), script));
}

/** What is shown to whoever asks for a page that the server fails to make. */
export const failurePage = (clientFolder: string): string =>
  renderErrorPage("503", addressesOfInstallation(), scriptIn(clientFolder));

/** Answers with the page to which whoever comes through a host that no event has is sent. */
export function answerNotFound(clientFolder: string): void {
  const body = renderErrorPage("404", addressesOfInstallation(), scriptIn(clientFolder));
  route("GET", NOT_FOUND_PATH, ({ headers }, response) =>
    respond(headers, response, { status: 404, type: "text/html; charset=utf-8", body }),
  );
}
