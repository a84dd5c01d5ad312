import { isClient } from "korvessa-platform/environment";
import { table } from "korvessa-utilities/constants/table";

/** The widest window of each range, in pixels, from the narrowest range to the one without a limit. */
const BREAKPOINTS = table({
  extraSmall: 480,
  small: 768,
  medium: 992,
  large: 1200,
  infinity: Infinity,
});

type MediaType = keyof typeof BREAKPOINTS;
type Flags = Readonly<Record<MediaType, boolean>>;

export type BrowserState = Readonly<{
  /** The range that holds the window's width. */
  mediaType: MediaType;
  orientation: "portrait" | "landscape";
  lessThan: Flags;
  greaterThan: Flags;
  is: Flags;
}>;

const WINDOW_CHANGED = "browser/WINDOW_CHANGED";
const LANDSCAPE = "(orientation: landscape)";

const upTo = (width: number): string => `(max-width: ${width}px)`;

const flags = (test: (width: number) => boolean): Flags => ({
  extraSmall: test(BREAKPOINTS.extraSmall),
  small: test(BREAKPOINTS.small),
  medium: test(BREAKPOINTS.medium),
  large: test(BREAKPOINTS.large),
  infinity: test(BREAKPOINTS.infinity),
});

const LIMITED = ["extraSmall", "small", "medium", "large"] as const satisfies readonly MediaType[];

/** Where no page asks, as on the server, the window counts as wide. */
const fits = (query: string): boolean => isClient && (globalThis.matchMedia?.(query).matches ?? false);

function readWindow(): BrowserState {
  const mediaType = LIMITED.find((name) => fits(upTo(BREAKPOINTS[name]))) ?? "infinity";
  const current = BREAKPOINTS[mediaType];
  return {
    mediaType,
    orientation: fits(LANDSCAPE) ? "landscape" : "portrait",
    lessThan: flags((width) => current < width),
    greaterThan: flags((width) => current > width),
    is: flags((width) => current === width),
  };
}

type WindowChanged = Readonly<{ type: typeof WINDOW_CHANGED; payload: BrowserState }>;

export default function reducer(state: BrowserState = readWindow(), action: WindowChanged): BrowserState {
  return action.type === WINDOW_CHANGED ? action.payload : state;
}

/** Keeps the slice in step with the window. A sheet of paper is none, and does not wait for another layout to load. */
export function followWindow(dispatch: (action: WindowChanged) => unknown): void {
  if (!isClient) return;
  const changed = (): void => {
    if (!fits("print")) dispatch({ type: WINDOW_CHANGED, payload: readWindow() });
  };
  for (const query of [...LIMITED.map((name) => upTo(BREAKPOINTS[name])), LANDSCAPE])
    globalThis.matchMedia?.(query).addEventListener("change", changed);
}
