import { setting } from "korvessa-platform/settings";
import { onPage, toScriptValue } from "korvessa-platform/web/page";

const textIn = (name: string): string | undefined => {
  const value = setting(`public.monitoring.${name}`);
  return typeof value === "string" && value !== "" ? value : undefined;
};

/** Has a service measure how fast the pages are for those who use them. Its script finds the record by its name. */
function snippet(uuid: string, url: string, script: string, record: string): string {
  return `<script>window[${toScriptValue(record)}] = ${toScriptValue({ uuid, url })};
document.head.append(Object.assign(document.createElement("script"), { async: true, src: ${toScriptValue(script)} }));</script>`;
}

const [siteId, address, script] = ["siteId", "address", "script"].map(textIn);

if (siteId && address && script) {
  const markup = snippet(siteId, address, script, textIn("record") ?? "monitoring");
  onPage(({ appendToBody }) => appendToBody(markup));
}
