export type ErrorPageType = "404" | "503" | "maintenance";

const BEFORE_SLIDING_IN = 500;

/** Where the service tells of itself, below the address of its status page. */
const STATUS = "/api/v2/status.json";
const MAINTENANCES = "/api/v2/scheduled-maintenances/active.json";

const MONTHS = ["Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"];

const memberOf = (value: unknown, name: string): unknown =>
  typeof value === "object" && value !== null
    ? Object.entries(value).find(([key]) => key === name)?.[1]
    : undefined;

const twoDigits = (number: number): string => String(number).padStart(2, "0");

/** As in "Mar 05, 2026 09:30", by the reader's clock. What is no time stays as it is. */
function toLocalTime(text: string): string {
  const time = new Date(text);
  if (Number.isNaN(time.getTime())) return text;
  const day = `${MONTHS[time.getMonth()]} ${twoDigits(time.getDate())}, ${time.getFullYear()}`;
  return `${day} ${twoDigits(time.getHours())}:${twoDigits(time.getMinutes())}`;
}

function emphasize(text: string): HTMLElement {
  const element = document.createElement("em");
  element.textContent = text;
  return element;
}

/**
 * A page for times when the application cannot answer. It depends on nothing but itself, and on the status page for what
 * is going on.
 */
export class ErrorPage {
  constructor(
    readonly container: HTMLElement,
    readonly content: HTMLElement,
    readonly type: ErrorPageType,
    readonly template = "plain",
  ) {}

  initialize(): void {
    this.centerContent();
    this.container.addEventListener("resize", (event) => {
      event.stopPropagation();
      this.centerContent();
    });
    setTimeout(() => this.content.classList.add("in"), BEFORE_SLIDING_IN);
  }

  /** On a low window the content begins at the top, so that none of it is out of reach. */
  centerContent(): void {
    const free = (this.container.clientHeight || 0) - (this.content.offsetHeight || 0);
    this.content.style.top = `${Math.max(0, free / 2)}px`;
  }

  async fetchStatus(statusPage: string | undefined): Promise<void> {
    if (!statusPage || this.type === "404") return;
    try {
      const response = await fetch(statusPage + (this.type === "503" ? STATUS : MAINTENANCES));
      if (!response.ok) throw new Error(`The status page has answered ${response.status}`);
      this.handleStatusFetchSuccess(await response.json());
    } catch {
      this.handleStatusFetchFail();
    }
  }

  handleStatusFetchSuccess(answer: unknown): void {
    if (this.type === "503") {
      const description = memberOf(memberOf(answer, "status"), "description");
      if (typeof description !== "string") throw new Error("The status page has not told the status");
      return this.#show(description);
    }
    const maintenances = memberOf(answer, "scheduled_maintenances");
    if (!Array.isArray(maintenances)) throw new Error("The status page has not told of maintenances");
    const first: unknown = maintenances[0];
    if (!first) return this.#show(emphasize("(there are no active scheduled maintenances)"));
    const [start, end] = ["scheduled_for", "scheduled_until"].map((name) => String(memberOf(first, name)));
    return this.#show(...this.createTimeRangeTag(start ?? "", end ?? ""));
  }

  handleStatusFetchFail(): void {
    this.#show(emphasize("(enter a valid Statuspage url)"));
  }

  createTimeRangeTag(start: string, end: string): (Node | string)[] {
    const [from, until] = [start, end].map((time) => {
      const element = document.createElement("time");
      element.setAttribute("utime", time);
      element.setAttribute("simple_format", "MMM DD, YYYY HH:mm");
      element.textContent = toLocalTime(time);
      return element;
    });
    return [from ?? "", " - ", until ?? "", "."];
  }

  #show(...content: readonly (Node | string)[]): void {
    document.getElementById("replace-with-fetched-data")?.replaceChildren(...content);
  }
}
