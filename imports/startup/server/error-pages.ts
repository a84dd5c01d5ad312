import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { type Addresses, ERROR_PAGE_TYPES, renderErrorPage } from "app/error-pages/render";
import { setting } from "korvessa-platform/settings";
import { serviceAddress } from "korvessa-utilities/constants/service-address";

function addressesOfInstallation(): Addresses {
  const home = setting("public.appHost");
  const id = setting("public.consentNoticeId");
  const script = serviceAddress("consentNotice", "https://cdn.cookielaw.org/scripttemplates/otSDKStub.js");
  return {
    home: serviceAddress("home", typeof home === "string" ? home : "/"),
    supportMail: serviceAddress("supportMail", ""),
    statusPage: serviceAddress("statusPage", "").replace(/\/+$/, ""),
    ...(typeof id === "string" && id !== "" && { consentNotice: { script, id } }),
  };
}

/**
 * Writes the pages that a web server in front of this one shows when it gets no answer. They outlive this process, so
 * they lie beside the store.
 */
export function writeErrorPages(clientFolder: string, dataFolder: string): void {
  const folder = join(dataFolder, "error-pages");
  const script = readFileSync(join(clientFolder, "error-pages/error-page.js"), "utf8");
  mkdirSync(folder, { recursive: true });
  for (const type of ERROR_PAGE_TYPES)
    writeFileSync(join(folder, `${type}.html`), renderErrorPage(type, addressesOfInstallation(), script));
}
