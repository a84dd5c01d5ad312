import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { namespaceCss, namespaceHtml, replaceAnchorForPopUp } from "korvessa-utilities/ui/namespace-html-css";
import { useEffect, useMemo, useRef } from "korvessa-vendor/react";

/** As browsers say that a script declares a name that is there already: it has not begun to run then. */
const DECLARED = /declar|duplicate variable/i;

/** The types of scripts. What has another type, as cookie banners give it, is data to browsers: they never load it. */
const SCRIPT = /^\s*(|module|(text|application)\/(x-)?(java|ecma)script)\s*$/i;

function putAnew(script: HTMLScriptElement, text: string): HTMLScriptElement {
  const running = document.createElement("script");
  for (const { name, value } of script.attributes) running.setAttribute(name, value);
  running.async = false;
  running.text = text;
  script.replaceWith(running);
  return running;
}

/** Scripts that arrive with other markup do not run. Put in anew, they do, one after the other. */
async function runScripts(root: HTMLElement): Promise<void> {
  for (const script of root.querySelectorAll("script")) {
    // The page may have gone while another one was loading.
    if (!script.isConnected) continue;
    let isRefused = false;
    const listen = (event: ErrorEvent): void => {
      if (!(event.error instanceof SyntaxError && DECLARED.test(event.message))) return;
      // Else it has run, and another one that it has put in was refused.
      if (document.currentScript?.textContent !== script.text) return;
      isRefused = true;
      event.stopImmediatePropagation();
      event.preventDefault();
    };
    window.addEventListener("error", listen, { capture: true });
    const running = putAnew(script, script.text);
    window.removeEventListener("error", listen, { capture: true });
    // It has run at an earlier visit, or another widget has the same name. In a block both have theirs.
    if (isRefused) putAnew(running, `{\n${script.text}\n}`);
    // Those that follow use what it brings.
    if (
      running.src &&
      SCRIPT.test(running.type) &&
      !script.hasAttribute("nomodule") &&
      !script.hasAttribute("async")
    )
      await new Promise((resolve) => {
        running.addEventListener("load", resolve);
        running.addEventListener("error", resolve);
      });
  }
}

function openOutside(root: HTMLElement): void {
  for (const link of root.querySelectorAll("a")) {
    link.target = "_blank";
    link.rel = "noopener noreferrer";
  }
}

function show(root: HTMLElement, html: string, opensOutside: boolean): void {
  root.innerHTML = html;
  if (opensOutside) openOutside(root);
  void runScripts(root);
}

/** Markup and style sheet of the organisers' own. Both reach no further than this widget; its scripts run. */
function CustomHtml({ styleName, tagName, style, widgetConfig }: WidgetViewProps<"CustomHtml">) {
  const content = useRef<HTMLDivElement>(null);
  const namespace = `custom__${widgetConfig._id}`;
  const { stylesheet, containsScriptEmbed: hasScripts } = widgetConfig;
  const markup = widgetConfig.markup ?? "";
  const opensOutside = widgetConfig.sanitizeAnchor !== false;
  const html = useMemo(
    () => replaceAnchorForPopUp(namespaceHtml(namespace, markup, hasScripts)),
    [namespace, markup, hasScripts],
  );
  const css = useMemo(
    () => namespaceCss(namespace, stylesheet, hasScripts),
    [namespace, stylesheet, hasScripts],
  );

  useEffect(() => {
    if (content.current) show(content.current, html, opensOutside);
  }, [html, opensOutside]);

  useEffect(() => {
    if (!css) return undefined;
    const sheet = document.createElement("style");
    sheet.textContent = css;
    document.head.append(sheet);
    return () => sheet.remove();
  }, [css]);

  return (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
      <div ref={content} />
    </WidgetFrame>
  );
}

export default styleNames()(CustomHtml);
