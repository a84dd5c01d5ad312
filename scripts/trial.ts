/** `npm run trial -- forms`: serves a page of `korvessa-ui/trial/` by itself, until it is ended. */
import { existsSync, readdirSync } from "node:fs";
import { servePage } from "korvessa-ui/trial/serve-page";

const PAGES = "korvessa-ui/trial";
const pageOf = (name: string | undefined): string => `${PAGES}/${name}/page.tsx`;

const page = pageOf(process.argv[3]);
if (existsSync(page)) {
  const { address, close } = await servePage(page);
  console.log(address);
  process.once("SIGINT", () => {
    close();
    process.exit();
  });
} else {
  const names = readdirSync(PAGES).filter((name) => existsSync(pageOf(name)));
  console.error(`Name one of these pages: ${names.join(", ")}`);
  process.exitCode = 1;
}
