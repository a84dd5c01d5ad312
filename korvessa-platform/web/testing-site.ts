import { afterwards } from "korvessa-platform/testing/afterwards";
import { type Site, type SiteOptions, startSite } from "korvessa-platform/web/testing";

/** Starts a site that ends with the running test, however that ends. */
export async function startTestSite(options: SiteOptions): Promise<Site> {
  const site = await startSite(options);
  afterwards(() => site.stop());
  return site;
}
