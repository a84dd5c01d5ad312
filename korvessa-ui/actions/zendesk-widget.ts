import { _console } from "korvessa-utilities/common/console";
import { serviceAddress } from "korvessa-utilities/constants/service-address";

declare global {
  /** The support widget; it is there when its script is, which the deployment's head may add too. */
  var zE: ((area: string, operation: string, values: unknown) => void) | undefined;
}

/** Where the widget's script lies, with the deployment's key. Without an address there is no widget. */
const SCRIPT = serviceAddress("supportWidget", "");

type PrefillData = Readonly<{
  name: string;
  email: string;
  customFields: Readonly<Record<string, string | null | undefined>>;
}>;

let prefill: PrefillData | undefined;
let loading: Promise<boolean> | undefined;

const load = (): Promise<boolean> =>
  new Promise((resolve) => {
    const script = document.createElement("script");
    // By this name the widget finds its own script.
    script.id = "ze-snippet";
    script.src = SCRIPT;
    script.async = true;
    script.addEventListener("load", () => {
      fillIn();
      resolve(true);
    });
    script.addEventListener("error", () => {
      script.remove();
      loading = undefined;
      resolve(false);
    });
    document.head.append(script);
  });

/** Calls back when the support widget is there; the other function when there is none to be had. */
export function zendeskLoadWidget(onReady: () => void, onMissing: () => void = () => {}): void {
  if (globalThis.zE) return onReady();
  if (!SCRIPT) return onMissing();
  loading ??= load();
  void loading.then((isThere) => {
    if (isThere) return onReady();
    _console.warn("The support widget could not be loaded");
    onMissing();
  });
}

export const zendeskWidgetCall = (command: string, argument?: unknown): void =>
  globalThis.zE?.("webWidget", command, argument);

function fillIn(): void {
  if (!prefill) return;
  const { name, email, customFields } = prefill;
  zendeskWidgetCall("prefill", { name: { value: name }, email: { value: email }, customFields });
}

/** What the support widget's form begins with. Most pages know it before somebody asks for the widget. */
export function zendeskWidgetSetPrefillData(data: PrefillData): void {
  prefill = data;
  fillIn();
}
