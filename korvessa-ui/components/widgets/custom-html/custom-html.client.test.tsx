/*
 * Checks that a script which never runs, or which is loaded asynchronously, does not hold up those
 * after it. Each case draws stored markup through CustomHtml and waits for the last script to
 * leave its mark on the paragraph.
 */
import { openCache } from "imports/startup/client/open-cache";
import "korvessa-collections/collections/widget-configs/widget-configs";
import { getCollection } from "korvessa-platform/collection/registry";
import CustomHtml from "korvessa-ui/components/widgets/custom-html/custom-html";
import { eventually, openPage } from "korvessa-ui/testing";
import { expect, test } from "vitest";

openCache();

test.each(["nomodule", 'type="text/plain"', "async"])(
  "the scripts after one that nobody waits for run: %s",
  async (attribute) => {
    const { page, draw, close } = openPage();
    const later = `<script>document.querySelector("p").className = "run"</script>`;
    const markup = `<p>…</p><script ${attribute} src="/old.js"></script>${later}`;
    const { table } = getCollection("widgetConfigs");
    // The cases share one id, so the record of the former case has to go before the next is
    // inserted.
    table.remove({ _id: "tides" });
    table.insert({ _id: "tides", widgetType: "CustomHtml", containsScriptEmbed: true, markup });
    const widgetConfig = getCollection("widgetConfigs").findOne("tides");
    draw(widgetConfig && <CustomHtml widgetConfig={widgetConfig} />);
    await eventually(() => expect(page.querySelector("p")?.className).toBe("run"));
    close();
  },
);
